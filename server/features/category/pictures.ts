/** What a category may have as its picture, in groups. Each name is a file below /icons/. */
const groups = {
  餐饮: `
    food snacks coffee fruit vegetables drinks pizza hamburger french-fries hot-dog sandwich taco sushi
    rice-ball bento-box cooked-rice curry-rice spaghetti dumpling pot-of-food pancakes bread croissant egg
    cooking cheese-wedge meat-on-bone poultry-leg shrimp fish crab soft-ice-cream doughnut birthday-cake
    shortcake chocolate-bar candy lollipop popcorn bubble-tea cup-with-straw teapot glass-of-milk beer-mug
    cocktail-glass strawberry grapes watermelon banana peach tangerine carrot tomato ear-of-corn`,
  购物: `
    shopping clothes beauty daily digital gift delivery shopping-cart dress jeans coat running-shoe
    high-heeled-shoe socks scarf handbag backpack billed-cap glasses sunglasses ring watch nail-polish mirror
    mobile-phone headphone camera television teddy-bear bouquet closed-umbrella`,
  居家: `
    home housing repair other bed shower toilet soap broom light-bulb high-voltage droplet key door chair
    potted-plant candle hammer roll-of-paper sponge basket wastebasket thread scissors`,
  出行: `
    transport car travel taxi metro high-speed-train bicycle motor-scooter fuel-pump ship sailboat luggage tent
    beach-with-umbrella hotel world-map ferris-wheel snow-capped-mountain camping compass`,
  娱乐: `
    fun sport lottery clapper-board microphone guitar musical-notes artist-palette performing-arts soccer-ball
    tennis badminton ping-pong bowling goggles skis ice-skate fishing-pole mahjong-red-dragon game-die
    chess-pawn kite party-popper circus-tent`,
  成长: `
    study books office telephone medical pencil notebook newspaper calendar stethoscope syringe thermometer
    tooth toothbrush adhesive-bandage hospital flexed-biceps boxing-glove yarn abacus
    globe-showing-asia-australia`,
  人情: `
    social friends child elder gift-money donation pet baby-bottle dog-face rabbit-face hamster tropical-fish
    bird paw-prints rose red-heart two-hearts love-letter balloon moon-cake firecracker red-paper-lantern
    christmas-tree clinking-glasses`,
  收入: `
    salary part-time investment red-packet bonus refund other-income saving money-bag dollar-banknote
    money-with-wings bank credit-card receipt gem-stone crown star rocket label chart-increasing`,
}

export const pictureGroups = Object.entries(groups).map(([type, names]) => ({
  type,
  pictures: names
    .trim()
    .split(/\s+/)
    .map((name) => `${name}.svg`),
}))

export const isOffered = (picture: string) => pictureGroups.some(({ pictures }) => pictures.includes(picture))
