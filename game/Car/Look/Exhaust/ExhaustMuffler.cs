using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Car.Look;

/// <summary>The silencer that shows below a car's tail. It lies across the car, half of it inside the floor.</summary>
static class ExhaustMuffler
{
    const string CanName = "Silencer", Folder = "PartModels/Mufflers/";

    // Metres from the tail's lower edge, and at most from the car's middle.
    const float Inside = 0.17f, Below = 0.015f, MostAside = 0.17f;

    /// <summary>By which the tallest can hangs out.</summary>
    const float Tallest = 0.1f;

    /// <summary>Adds a can for every muffler that has one; a straight pipe does not.</summary>
    public static void Hang(ExhaustTipSet tipSet, ExhaustMount mount)
    {
        MeshRenderer?[] cans = [.. Enum.GetValues<MufflerVariant>()
            .Select(variant => Assets.Exists(Folder + variant) ? Assets.Load<Template>(Folder + variant) : null)
            .Select(template => template?.Root.FindInChildren<MeshRenderer>())];
        if (cans[0] is not { } first) return;

        var muffler = new Node(CanName, tipSet.Node) { Layer = tipSet.Node.Layer }.Add<MeshRenderer>();
        muffler.Materials = [.. first.Materials];
        tipSet.ApplyMuffler(muffler, Array.ConvertAll(cans, can => can?.Mesh));
        Settle(tipSet, mount);
    }

    /// <summary>A lowered body comes down over its silencer, which so stays clear of the road.</summary>
    public static void Settle(ExhaustTipSet tipSet, ExhaustMount mount)
    {
        if (!tipSet.Muffler.IsAlive()) return;
        float aside = Maths.ClampSigned(mount.exits.Average(exit => exit.X) / 2, MostAside);
        var place = new Vector3(aside, Maths.Clamp(mount.VisualDrop, 0, Tallest) - Below, Inside);
        tipSet.Muffler.Node.LocalPosition = (place - tipSet.Node.LocalPosition) / tipSet.Node.LocalScale;
    }
}
