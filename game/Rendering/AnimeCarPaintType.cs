/*
 * Lists the paint kinds, whose order AnimeCarPaintTypeUtility's keyword array must match.
 */
namespace Vantor.Rendering;

public enum AnimeCarPaintType { Gloss, Metallic, Matte, Pearl, Candy, ColorShift, Chrome, Pattern }
