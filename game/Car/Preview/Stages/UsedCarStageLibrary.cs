using Vantor.Environment;

namespace Vantor.Car.Preview;

/// <summary>Finds the art of a used-car look: a baked lot, the material of its ground, and what a car mirrors of each.</summary>
public static class UsedCarStageLibrary
{
    public const string Folder = "CarVisit/UsedStage/", StagePrefab = Folder + "UsedCarStage";
    public const string DealerReflectionPath = "Places/Showroom";

    public static readonly IReadOnlyList<string> GroundIds = ["ConcreteSlabs", "DarkAsphalt", "ParkingBay", "GrassDirtTracks"];
    public static readonly IReadOnlyList<string> BackgroundIds = ["ReferenceLot", "Workshop", "Hillside", "OldHomeGarage"];

    // A driver makes other machine code for sides of one pixel or a power of two, which the skies' cubes do not have.
    const int GroundCubeSide = 3;

    static readonly Texture[] groundCubes = new Texture[UsedStageLook.GroundCount];

    public static string GroundMaterialPath(int ground) => "Materials/Places/Ground" + GroundIds[ground];

    public static string BackdropPath(int background) => "Places/Lot" + BackgroundIds[background];

    public static Material? GroundMaterial(UsedStageLook look) => Assets.Load<Material>(GroundMaterialPath(look.Ground));

    public static Template? Backdrop(UsedStageLook look) => Assets.Load<Template>(BackdropPath(look.Background));

    public static Texture? SkyReflection(UsedStageLook look) => Place.ReflectionOf(Backdrop(look));

    public static Texture? DealerReflection() => Place.ReflectionOf(Assets.Load<Template>(DealerReflectionPath));

    /// <summary>A car's sills show no more of the ground than its colour.</summary>
    public static Texture? GroundReflection(UsedStageLook look)
    {
        if (groundCubes[look.Ground].IsAlive()) return groundCubes[look.Ground];
        if (GroundMaterial(look) is not { } ground) return null;
        var cube = Texture.Cube(GroundCubeSide);
        cube.Edit<Color32>().Fill(ground.Properties.GetColor("_Tint").Brightened(0.6f).WithAlpha(0f));
        return groundCubes[look.Ground] = cube;
    }
}
