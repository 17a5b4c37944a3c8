/** Points. Apart from the scene, whose physics come later than the page. */
export const sceneSize = { width: 375, height: 220 }
