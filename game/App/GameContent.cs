using Vantor.Engine.UI;
using Vantor.Environment;
using Vantor.Car.Effects;
using Vantor.Car.Generator;
using Vantor.CityMap;
using Vantor.LevelBuild;
using Vantor.Places;
using Vantor.Rendering;
using Vantor.Tires;
using Vantor.UI;

namespace Vantor.App;

/// <summary>The recipes that turn the game's authored texts into built assets.</summary>
public static class GameContent
{
    public static ContentRecipe[] Recipes =>
    [
        new CarRecipe(),
        new NoiseTileRecipe(),
        new FlipbookRecipe(),
        new PuffSheetRecipe(),
        new AtlasRecipe(),
        new SkyRecipe(),
        new PaletteRecipe(),
        new SolidRecipe(),
        new PlaceRecipe(),
        new TireAtlasRecipe(),
        new LevelRecipe(),
        new CityMapRecipe(),
        new FontRecipe(),
        new SpriteRecipe(),
    ];
}
