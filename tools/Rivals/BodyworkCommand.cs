using System.Text.RegularExpressions;
using Vantor.BodySculpt;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.Tools;

/// <summary>
/// Gives the rivals' cars the shapes and parts that are listed here, by the rules of the garage, and writes them into the drivers'
/// texts. They only fit the model that they were made for: run it again when a rival's car has changed.
/// </summary>
public sealed class BodyworkCommand : ICommand
{
    const int Scoop = 102, TowHook = 106, LightBar = 107, VortexFins = 108, FogLamp = 101, SidePipe = 110;
    const int RamAir = 103, Louvres = 6;

    static readonly Vector3 Out = Vector3.Right, Up = Vector3.Up, Ahead = Vector3.Forward, Back = Vector3.Back, Down = Vector3.Down;

    static readonly Build[] Builds =
    [
        new("Vurov", [new("Front arch", Out, .05f), new("Rear arch", Out, .07f), new("Front bumper", Ahead, .05f), new("Tail", Up, .04f)],
            [new(Scoop, "Bonnet", .21f), new(FogLamp, "Front bumper", .68f), new(TowHook, "Rear bumper", .3f)]),
        new("Tuva", [new("Front arch", Out, .07f), new("Rear arch", Out, .09f), new("Skirt", Out, .04f), new("Rear bumper", Back, .04f)],
            [new(Louvres, "Bonnet", .5f), new(TowHook, "Front bumper", .34f), new(VortexFins, "Roof", .92f)]),
        new("Kazeru", [new("Front arch", Out, .04f), new("Rear arch", Out, .05f), new("Front bumper", Down, .03f)],
            [new(RamAir, "Bonnet", .55f)]),
        new("Sezu", [new("Rear arch", Out, .06f), new("Tail", Up, .06f), new("Skirt", Down, .03f)], [new(Louvres, "Bonnet", .45f)]),
        new("Iveza", [new("Front bumper", Ahead, .03f)], [new(LightBar, "Roof", .2f), new(FogLamp, "Front bumper", .7f)]),
        new("Bagu", [new("Front arch", Out, .05f), new("Rear arch", Out, .06f)],
            [new(SidePipe, "Skirt right", .5f)]),
    ];

    public string Name => "bodywork";
    public string Purpose => "Fits the rivals' body work to their cars again, when a model has changed.";
    public string Usage => "";

    /// <param name="Line">Of the right side, where there are two. The left one follows.</param>
    sealed record Pull(string Line, Vector3 Way, float Metres);

    /// <param name="Line">What it stands on, and how far along: lines run from the front back, and from left to right.</param>
    sealed record Part(int Id, string Line, float Share);

    sealed record Build(string Driver, Pull[] Pulls, Part[] Parts);

    public int Run(Arguments arguments)
    {
        foreach (Build build in Builds)
        {
            var driver = Assets.Load<BotDriverDefinition>("BotDrivers/" + build.Driver);
            Node car = driver.PreferredCar.Model.Instantiate<Vehicle.CarController_V2>().Node;
            Resident body = BodySculptApplicator.Find(car);
            if (!BodySculptApplicator.Warm(body)) return 1;
            EditAsset asset = BodySculptEditingLibrary.Load(body.Rig);
            CarFabricationRuntime runtime = Fit(car, asset, build.Parts);
            Shape(new EditSession(asset, body.State, undoCapacity: 1), build.Pulls);
            if (!BodySculptApplicator.TryEncode(body, out string shape)) return 1;
            Write(build.Driver, shape, runtime.State.Encode());
            Console.WriteLine($"{build.Driver}: {driver.PreferredCar.Id}, {runtime.State.Count} parts");
            car.DestroyNow();
        }
        return 0;
    }

    static Feature LineOf(EditAsset asset, string name) =>
        Array.Find(asset.features, line => line.name == name) ?? asset.features.First(line => line.name == name + " right");

    static void Shape(EditSession session, Pull[] pulls)
    {
        foreach (Pull pull in pulls)
        {
            Feature line = LineOf(session.Asset, pull.Line);
            int middle = line.vertices.Length / 2;
            session.Begin(Array.IndexOf(session.Asset.features, line), middle, session.Asset.vertices[line.vertices[middle]].position, line.Length);
            session.Translate(pull.Way * pull.Metres);
            session.End();
        }
    }

    static CarFabricationRuntime Fit(Node car, EditAsset asset, Part[] parts)
    {
        CarFabricationRuntime runtime = CarFabricationRuntime.Ensure(car);
        CarDecalRenderer skin = CarDecalRenderer.Ensure(car);
        runtime.Apply("", null);
        foreach (Part part in parts)
        {
            Feature line = LineOf(asset, part.Line);
            SurfaceVertex place = asset.vertices[line.vertices[Maths.RoundToInt(part.Share * (line.vertices.Length - 1))]];
            var ray = new Ray(runtime.Node.PointToWorld(place.position + place.normal), -runtime.Node.DirectionToWorld(place.normal));
            if (!skin.SphereCastAny(ray, FabricationEditing.PickRadius, runtime.AnchorSurfaces, out int surface, out var hit))
                throw new UsageException($"There is nothing under {part.Line} {part.Share}.");
            runtime.State.TryAdd(FabricationEditing.NewObject(FabricationCatalog.Instance.Get((ushort)part.Id), surface, hit));
            runtime.Rebuild();
            int index = runtime.State.Count - 1;
            if (part.Id != TowHook && FabricationEditing.TryMirrorAnchor(runtime, skin, index, out FabricationObject twin)) runtime.State.TryAdd(twin);
        }
        return runtime;
    }

    static void Write(string driver, string shape, string parts)
    {
        string path = Path.Combine(Folders.Content, "BotDrivers", driver + ".json");
        string text = Regex.Replace(File.ReadAllText(path), @",\s*""(bodyState|fabricationState)"": ""[^""]*""", "");
        int end = text.LastIndexOf('}');
        File.WriteAllText(path, $"{text[..end].TrimEnd()},\n  \"bodyState\": \"{shape}\",\n  \"fabricationState\": \"{parts}\"\n{text[end..]}");
    }
}
