/*
 * Turns the flares one camera would see on a car into quad nodes that stay in the scene.
 * BuildPhotoFlares takes each emitter's placements from the same Place as the live drawing, and
 * PosePhotoFlare writes each onto a new or reused node. The list placed and headlightBlock are
 * shared with the live drawing, and the flag set on each emitter makes DrawFor pass it over.
 */
namespace Vantor.Car.Effects;

public static partial class VehicleLightFlareManager
{
    public const string PhotoFlareRootName = "__PhotoFlares";

    static readonly ShaderId FlareColorId = "_FlareColor", FlareParamsId = "_FlareParams";
    static Mesh photoQuad;

    /// <summary>Fixes a car's flares, as one camera sees them, as nodes below it. Cameras never place them again.</summary>
    public static void BuildPhotoFlares(Component car, Camera camera)
    {
        if (!car.IsAlive() || !camera.IsAlive()) return;
        Node? root = car.Node.Find(PhotoFlareRootName);
        var settings = VehicleLightFlareSettings.Load();
        if (LoadMaterial(settings) is not { } material)
        {
            root?.DestroyNow();
            return;
        }

        // Runs on across the emitters. Children from this index on are left from an earlier call
        // and are destroyed at the end.
        int used = 0;
        foreach (var emitter in car.Node.FindAllInChildren<VehicleLightFlareEmitter>())
        {
            emitter.UsesPhotoBillboards = true;
            placed.Clear();
            Place(emitter, camera, settings);
            foreach (FlarePlacement placement in placed)
            {
                root ??= new Node(PhotoFlareRootName, car.Node) { Layer = car.Node.Layer };
                Node flare = used < root.ChildCount ? root.Child(used) : NewPhotoFlare(root, material);
                PosePhotoFlare(flare, placement, emitter.Kind, camera);
                used++;
            }
        }
        while (root?.ChildCount > used) root.Child(used).DestroyNow();
    }

    static Node NewPhotoFlare(Node root, Material material)
    {
        var flare = new Node("Flare", root) { Layer = root.Layer };
        flare.Add(new MeshRenderer { Mesh = photoQuad ??= Shapes.Quad(Vector2.One), Material = material });
        return flare;
    }

    static void PosePhotoFlare(Node flare, in FlarePlacement placement, VehicleLightFlareEmitter.LampKind kind, Camera camera)
    {
        // Takes this camera's rotation, so the quad lies parallel to its view. Dividing by the
        // parent's scale keeps the world size: 0.6 below a root of scale 2 becomes 0.3.
        flare.SetPose(placement.Position, camera.Node.Rotation);

        // The placement's size holds the car's scale already.
        flare.LocalScale = new Vector3(placement.Size, placement.Size, 1) / flare.Parent!.Scale;
        PropertyBlock block = flare.Get<MeshRenderer>()!.Block;
        // A reused node may have served a headlight before, and a tail lamp would otherwise keep
        // that texture.
        block.Clear();
        if (kind == VehicleLightFlareEmitter.LampKind.Headlight) block.Merge(headlightBlock);
        block.Set(FlareColorId, placement.Color);
        block.Set(FlareParamsId, placement.Params);
    }
}
