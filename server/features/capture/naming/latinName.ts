import { shopIn } from '../../../core/shops'
import { fits, hasRoom as hasRoomInPicture } from './width'

/* Names in Latin letters, as cards tell of shops abroad and people write notes. They end where words do. */

/** Cards list it behind a shop. */
const towns = `
  bangkok, chiang mai, chiang rai, phuket, phuket town, pattaya, krabi, koh samui, samui, hua hin, hat yai, silom, asoke, thonglor, pratunam, ratchadamri, ayutthaya, samut prakan, suvarnabhumi, sukhumvit, nonthaburi
  tokyo, osaka, kyoto, nara, kobe, nagoya, sapporo, otaru, hakodate, fukuoka, hiroshima, yokohama, kamakura, hakone, naha, okinawa, narita, haneda, kansai, shinjuku, shibuya, ginza, ueno, asakusa, akihabara, akiba, ikebukuro, yurakucho, shinagawa, roppongi, harajuku, namba, umeda, shinsaibashi, dotonbori, urayasu, urayasu-shi, shizuoka, kawaguchiko, daikanyama, ebisu, kichijoji, odaiba, tennoji, ameyoko, arashiyama, gion, uji, nikko, karuizawa, takayama, kanazawa, sendai, nagasaki, kumamoto, beppu, yufuin
  seoul, busan, jeju, incheon, daegu, myeongdong, hongdae, gangnam, itaewon, dongdaemun, seongsu, sinchon, apgujeong, jamsil, gimpo, suwon, haeundae, seogwipo
  hong kong, kowloon, tsim sha tsui, mong kok, mongkok, causeway bay, central hk, wan chai, tseung kwan o, sha tin, shatin, tsuen wan, yuen long, lantau, lantau island, prince edward, sham shui po, yau ma tei, kwun tong, tuen mun, sai ying pun, kennedy town, north point, quarry bay, tai po, chek lap kok, macau, macao, cotai, taipa, taipei, kaohsiung, taichung, tainan, hualien
  singapore, jurong, changi, sentosa, bukit timah, clementi, bugis, tampines, mandai, marina bay, kuala lumpur, penang, george town, johor bahru, malacca, melaka, langkawi, kota kinabalu, sabah, sepang, petaling jaya, kedah
  jakarta, bali, denpasar, ubud, kuta, seminyak, canggu, nusa dua, gianyar, manila, makati, cebu, cebu city, boracay, ha noi, hanoi, ho chi minh, ho chi minh city, saigon, da nang, hoi an, nha trang, phu quoc, siem reap, phnom penh, vientiane, luang prabang, yangon, colombo, kathmandu, maldives
  new delhi, mumbai, dubai, abu dhabi, doha, istanbul, cappadocia, cairo, nairobi, cape town, johannesburg, addis ababa, tbilisi
  london, edinburgh, glasgow, manchester, birmingham, oxford, cambridge, liverpool, dublin, portsmouth, heathrow, gatwick, kings cross, covent garden, knightsbridge, piccadilly, bloomsbury, camden town, leeds, sheffield, nottingham, southampton, cardiff
  paris, paris \\d+, roissy, champs elysees, lyon, marseille, bordeaux, strasbourg, brussels, bruxelles, bruges, amsterdam, schiphol, rotterdam, luxembourg, berlin, munich, muenchen, frankfurt, hamburg, koeln, cologne, duesseldorf, heidelberg, stuttgart, wien, vienna, salzburg, hallstatt, zurich, zuerich, geneva, geneve, bern, basel, luzern, lucerne, interlaken, lausanne, zermatt
  roma, rome, milano, milan, venezia, venice, firenze, florence, napoli, pisa, madrid, barcelona, sevilla, granada, valencia, lisboa, lisbon, porto, athens, santorini, praha, prague, budapest, krakow, warszawa, warsaw, copenhagen, kobenhavn, stockholm, oslo, bergen, helsinki, rovaniemi, reykjavik, tallinn, moscow, st petersburg
  new york, brooklyn, boston, chicago, seattle, redmond, portland, san francisco, south san fran\\w*, san jose, san mateo, palo alto, mountain view, los gatos, oakland, los angeles, burbank, irvine, anaheim, san diego, las vegas, honolulu, orlando, miami, atlanta, houston, dallas, austin, denver, philadelphia, washington, princeton, berkeley, sunnyvale, cupertino, santa clara, santa monica, bellevue, pittsburgh, phoenix, moreno valley, jersey city, times square, union square, niagara falls, toronto, vancouver, montreal, calgary, banff, ottawa, mexico city, cancun
  sydney, melbourne, glen waverley, box hill, clayton, parkville, fitzroy, southbank, docklands, st kilda, southern cross, geelong, ballarat, haymarket, chatswood, parramatta, surry hills, brisbane, gold coast, cairns, perth, adelaide, hobart, canberra, auckland, wellington, christchurch, queenstown, rotorua, wanaka, dunedin, ponsonby, matamata
  thailand, japan, korea, malaysia, indonesia, philippines, vietnam, cambodia, india, france, germany, italy, spain, switzerland, australia, new zealand, canada, usa, united states, united kingdom, ireland
  guangzhou, shenzhen, shanghai, beijing, hangzhou, chengdu`
const place = towns
  .trim()
  .split(/\s*[,\n]\s*/)
  .join('|')
const land =
  'TH|THA|JP|JPN|KR|KOR|HK|HKG|MO|MAC|TW|TWN|SG|SGP|MY|MYS|ID|IDN|PH|PHL|VN|VNM|KHM|IND|ARE|TUR|EGY|KEN|GB|GBR|UK|IE|IRL|FR|FRA|DE|DEU|IT|ITA|ES|ESP|PT|PRT|NL|NLD|BE|BEL|CH|CHE|AT|AUT|CZE|DNK|SE|SWE|NO|NOR|FIN|US|AU|AUS|NZ|NZL|CAN|NSW|VIC|QLD|ISL|GRC|HUN|POL|HRV|RUS|MEX|BRA|ARG|CHL|PER|ZAF|LKA|NPL|MDV|LAO|MMR|ISR|QAT|KAZ|FJI|CA|NY|NV|WA|MA|NJ|NC|TX|FL|IL|UT|AZ|HI|BC|QC'

const town = new RegExp(`^(?:${place})(?:[\\s,/]+(?:${place}|${land}))*$`, 'i')
/** "MELBOURNE AUS" */
export const isTown = (text: string) => town.test(text)

/** What many shops are, and what many sell. */
const kinds =
  'hotels?|inn|resort|hostel|markets?|supermarkets?|supercenter|hypermarket|stores?|shop|mall|outlets?|plaza|cent(?:er|re)|city|village|restaurant|ch[aâ]teau|cafe|coffee|bar|warehouse|whse|bakery|trattoria|gelateria|osteria|schloss|museum|mus[eé]e|gall(?:ery|eria)|airport|station|airlines?|airways|air|park|zoo|pharmacy|duty free|express|travel|tickets?|online|games|entertainment|enterprise|interactive|membership|subscr\\w*|renewal|payments?|purchase|monthly|yearly|annual|premium|plus|family|individual|plan|music|network|\\d+gb|\\d+ days'
/** What a name may begin with, but not what it is. */
const broad =
  'grand|national|american|british|blue|red|green|black|white|golden|great|new|super|duty|free|maison|hk|kong|york|francisco|angeles|vegas|lumpur'
const joins =
  'and|at|after|before|by|for|from|in|near|of|on|to|with|w/|&|\\+|d[aeiu]|des|degli|del|della|all[ae]'
const little = `${joins}|an?|the|la|le|les|el|los|my|our|some|two|three`

const atEnd = (what: string) => new RegExp(`(?<=\\S)[\\s,&]+(?:${what})[.,]*$`, 'iu')

/** What tells least stands first, and goes until there is room. */
const less = [
  // "NETFLIX.COM LOS GATOS", and "HELP.UBER.COM" behind "UBER *TRIP"
  /(?<=^[\w.-]+\.(com|net|org|io|ai|us)(\/\w+)?)[\s*].*$/i,
  /(?<=\S{3})\s\S*\w\.(com?|net|org|info)\b.*$/i,
  new RegExp(`(?<=\\S)[\\s,]+(?:${land})$`),
  /(?<=\S{3}) (HK|SG|US|UK|NSW)(?!\S).*$/,
  // "IHERB INC MORENO VALLEY"
  /(?<=\S{2} (inc|ltd|llc|gmbh)\.?)[\s,].*$/i,
]
const company = atEnd(
  'co|inc|ltd|limited|plc|gmbh|llc|ag|corp|corporation|berhad|sdn bhd|pcl|pte|company|s\\.?r\\.?o|s\\.p\\.a|b\\.?v',
)
const lastPlace = new RegExp(
  `(?<=^.*[\\p{L}\\d])(?<! of)[\\s,]+(?:${place})(?![\\p{L}\\d])(?!.*[\\s,](?:${place})(?![\\p{L}\\d])).*$`,
  'iu',
)
/** "PRICELINE PHARMACY BOURKE ST" */
const street = /(?<=\S{2}) [a-z]+ (street|st|road|rd|avenue|ave|boulevard|blvd|square|sq)$/i
const kindAtEnd = atEnd(kinds)
/** What was paid for at an "AIRPORT" or a "SHOPPING CENTRE" tells more than that. */
const within =
  /(?<=^\S.*)( (airport|station|terminal|shopping|cent(er|re)|mall|t\d))+(?= (duty free|parking|food( court| hall)?)$)/i
/** "APPLE" of "APPLE.COM/BILL" */
const domain = /^www\.|(\.(com?|net|org)|\.[a-z]{2})+(\/\w+)*$/gi
/** "HOTEL" before its name */
const kindFirst = /^(hotel|restaurant|trattoria|gelateria|maison|the|la|le|el)\s+(?=\S)/i

const isAnyOf = (...words: string[]) =>
  new RegExp(`(?<![\\p{L}\\d])(?:${words.join('|')})(?![\\p{L}\\d])`, 'giu')
const [places, ofMany] = [isAnyOf(place, broad, little), isAnyOf(place, kinds, broad, little)]
const tells = (text: string, words: RegExp) => text.length > 2 && /\p{L}{2}/u.test(text.replace(words, ''))
/** "TOKYO" tells nothing alone, and "HOTEL" little. */
const tellsKind = (text: string) => tells(text, places)
const tellsOwn = (text: string) => tells(text, ofMany)

/** Where a town or a street begins. */
const half =
  'new|duty|san|hong|kuala|saint|st|glen|box|port|fort|mount|mt|north(?:ern)?|south(?:ern)?|east(?:ern)?|west(?:ern)?|british|citta|rue|via|calle|passeig|jalan'
const littleAtEnd = new RegExp(`(?:[\\s,*:-]+(?:${little}|e|${half}))*[\\s,.*&:(-]*$`, 'iu')
const littleFirst = new RegExp(`^(?:(?:${little})\\s+)+`, 'iu')
/** "for mom" of "birthday gift for mom" stays whole, or goes. */
const joint = new RegExp(`(?<!^univ)\\s+(?=(?:${joins})\\s)|\\s+[-–—]\\s+|[,:;(]\\s*`, 'giu')
/** "monthly gym membership" ends with what it is, "BLUE BOTTLE COFFEE" begins with it. */
const isNote = /^(\S+( [a-z][^\sA-Z]*)+|[a-z]+)$/

/** "Pencil Pro" of "Apple Pencil Pro" */
const makerFirst =
  /^(apple|huawei|samsung|xiaomi|sony|google|microsoft)\s+(?=[a-z])(?!store|services?|storage|distribution|cloud)/i

/** "YouTube" of "YouTubePremium" */
const firstOfMany = /^\w{4,8}[a-z](?=[A-Z])|^\w{4,}(?=(PREMIUM|NETWORK|ONLINE|MUSIC)$)/

/** Of a name without Chinese signs as much as there is room for. */
export function latinName(whole: string, hasRoom = fits): string {
  const without = (name: string, what: RegExp, isTold = tellsKind): string => {
    const rest = hasRoom(name) ? name : name.replace(what, '').trim()
    return rest === name || !isTold(rest) ? name : without(rest, what, isTold)
  }
  if (hasRoom(whole)) return whole
  const all = whole.replace(/^(univ)ersity(?= of )/i, '$1')
  const told = without(
    [...less, lastPlace, street].reduce((rest, what) => without(rest, what), all),
    within,
    Boolean,
  )
  const named = told.replace(company, '').replace(company, '').replace(littleAtEnd, '')
  // "luckin coffee" is written as small as a note.
  const isShop = shopIn(named)?.name === named.replace(kindAtEnd, '').toLowerCase()
  const isSaid = !isShop && isNote.test(named.slice(0, named.search(joint) + 1 || undefined).trim())
  const bare = isSaid ? named : without(named, kindAtEnd, tellsOwn).replace(littleAtEnd, '')
  const short = [domain, kindFirst].reduce((rest, what) => without(rest, what), bare)
  if (hasRoom(short)) return short
  // "METROPOLITAN" alone has no room, "MUSEUM" has.
  const name = short.includes(' ') ? short : named
  // "TERMINAL21"
  const joined = name.replace(/[\s'.]+/g, '')
  if (/^\S+ \S+$/.test(name) && hasRoomInPicture(joined) && !isSaid) return joined
  const unmade = name.replace(makerFirst, '')
  if (unmade !== name) return latinName(unmade, hasRoom)
  const joints = Array.from(name.matchAll(joint), ({ index }) => index)
  const placesOf = (what: RegExp) => Array.from(name.matchAll(what), ({ index }) => index)
  const ends = [...new Set([...joints, ...placesOf(/(?=[\s,*/&])/g), name.length])].sort(
    (one, other) => other - one,
  )
  const parts = placesOf(/(?<=^|[\s(*])[\p{L}\d]/gu).flatMap((from) => {
    const end = ends.find((to) => {
      // "Gare" of "breakfast near Gare du Nord"
      const isTorn = isSaid && /^\s+d[aeiu]\s/.test(name.slice(to))
      const isWhole = to === name.length || (joints.includes(to) && !isTorn)
      // "TRANSFER TO LIN YUE" of "TRANSFER TO LIN YUE CMB", and "MARKS AND SPENCER"
      const isHalf = (place: number) =>
        place > from && place < to && !/^\s(and \S+|\w+( \S+){2})/i.test(name.slice(place, to))
      const isWithin = !isSaid && !joints.some(isHalf)
      return to > from && (isWhole || isWithin) && hasRoom(name.slice(from, to))
    })
    const part = name.slice(from, end ?? from).replace(littleAtEnd, '')
    const found = from > 0 ? part.replace(littleFirst, '') : part
    return /\p{L}/u.test(found) ? found : []
  })
  const isTold = (part: string) => tellsOwn(part) || (part.includes(' ') && tellsKind(part))
  return parts.find(isTold) ?? parts.find(tellsKind) ?? parts[0] ?? firstOfMany.exec(name)?.[0] ?? name
}
