/*
 * Gathers the bakery's content recipes into one array, from which a caller can take them to build
 * the game's assets. The recipes hold the work themselves; this class only creates them. A recipe
 * can also state when it runs, as SpoilerPointsRecipe does with its Stage.
 */
using Vantor.Bakery.CarLights;
using Vantor.Bakery.Cars;
using Vantor.Bakery.CityMap;
using Vantor.Bakery.Garage;
using Vantor.Bakery.Levels;
using Vantor.Bakery.Online;
using Vantor.Bakery.Music;
using Vantor.Bakery.Painting;
using Vantor.Bakery.People;
using Vantor.Bakery.Places;
using Vantor.Bakery.Plants;
using Vantor.Bakery.Skies;
using Vantor.Bakery.Sound;
using Vantor.Bakery.Sprites;
using Vantor.Bakery.Stickers;
using Vantor.Bakery.Textures;
using Vantor.Bakery.Unicode;

namespace Vantor.Bakery;

/// <summary>The recipes that turn the game's authored texts into built assets.</summary>
public static class GameContent
{
    /// <summary>
    /// Each read creates a new array with new recipes, so state kept in a recipe is not shared
    /// between two reads. A new recipe has to be entered here to be among them.
    /// </summary>
    public static ContentRecipe[] Recipes =>
    [
        new CarRecipe(),
        new SpoilerPointsRecipe(),
        new LightWeaveRecipe(),
        new NoiseTileRecipe(),
        new RampRecipe(),
        new FlipbookRecipe(),
        new LensDropRecipe(),
        new StreetLampRecipe(),
        new PropRecipe(),
        new PuffSheetRecipe(),
        new AtlasRecipe(),
        new SkyRecipe(),
        new PaletteRecipe(),
        new SolidRecipe(),
        new PlaceRecipe(),
        new TireAtlasRecipe(),
        new LevelRecipe(),
        new CityMapRecipe(),
        new CatalogueRecipe(),
        new FontRecipe(),
        new SpriteRecipe(),
        new FigureRecipe(),
        new StickerRecipe(),
        new GateLabelRecipe(),
        new NamePlateRecipe(),
        new HologramRecipe(),
        new SpinSheetRecipe(),
        new UnicodeRecipe(),
        new ClipRecipe(),
        new TyreLoopRecipe(),
        new EnginePackRecipe(),
        new SongRecipe(),
    ];
}
