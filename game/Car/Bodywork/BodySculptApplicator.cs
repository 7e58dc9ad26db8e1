using Vantor.BodySculpt;
using Vantor.Car.Decals;
using Vantor.Car.Look;

namespace Vantor.Car;

/// <summary>
/// Puts a saved body shape on any car, and writes one for the save. Call it when parts and paint are on, before the stickers.
/// A text that cannot be read leaves the stock shell.
/// </summary>
public static class BodySculptApplicator
{
    static readonly byte[] Scratch = new byte[Codec.LargestRecord];
    static readonly HashSet<string> Reported = [];

    static BodySculptApplicator() => GameLoop.Resetting += Reported.Clear;

    /// <summary>The car's reshapable body, warm or cold; null for a car without.</summary>
    public static Resident? Find(Node? car) => car.OrNull()?.FindInChildren<Resident>();

    /// <summary>Gets a body ready to be reshaped: it takes on meshes that can bend, and materials of its own.</summary>
    public static bool Warm(Resident resident)
    {
        if (resident.OrNull()?.Rig == null || ExclusiveBodyMaterials(resident) is not { } materials) return false;
        try
        {
            WearSculptableMeshes(resident);
            resident.Warm(materials);

            // Binding has put the nodes on the body back to their rest, the exhaust's among them.
            resident.Node.FindInParents<ExhaustMount>()?.ResolveAnchor();
            return true;
        }
        catch (Exception fault) when (fault is InvalidOperationException or ArgumentException)
        {
            Report(resident, "could not be warmed: " + fault.Message);
            return false;
        }
    }

    /// <summary>Call it after parts of a body were given other materials, which know nothing of its shape.</summary>
    public static void TakeInNewMaterials(Node car)
    {
        if (Find(car) is { IsWarm: true } resident) Warm(resident);
    }

    /// <summary>Each part's materials as copies that no other car uses.</summary>
    public static Material[][]? ExclusiveBodyMaterials(Resident resident)
    {
        if (resident.OrNull()?.Rig is not { } rig || resident.PartRenderers.Count != rig.parts.Length)
        {
            Report(resident, "body renderers do not match the rig's part list. Re-wire the Resident on the car prefab in exact part order.");
            return null;
        }
        var materials = new Material[rig.parts.Length][];
        for (int i = 0; i < materials.Length; i++)
        {
            if (resident.PartRenderers[i].OrNull() is not { } renderer)
            {
                Report(resident, "body renderer " + i + " is unassigned on the car prefab.");
                return null;
            }
            materials[i] = [.. Enumerable.Range(0, renderer.Materials.Length).Select(renderer.OwnMaterial)!];
        }
        return materials;
    }

    public static Resident? ApplySaved(Node car, CarDefinition definition) =>
        definition == null ? null : Apply(car, GarageCustomizationStore.GetBodyState(definition));

    /// <summary>A car in its factory shape stays cold, and costs nothing.</summary>
    public static Resident? Apply(Node car, string? text)
    {
        if (Find(car) is not { } resident) return null;
        if (string.IsNullOrWhiteSpace(text))
        {
            if (resident.IsWarm) resident.UseStock();
            resident.ReleaseMaterials();
            return resident;
        }
        if (!Warm(resident)) return null;
        LoadOrStock(resident, text);
        return resident;
    }

    /// <summary>
    /// For a copy of a dressed car, once it is awake: it takes on the other's shape, and its stickers, parts and exhaust openings
    /// lie on that.
    /// </summary>
    public static void ApplyToCopy(Node copy, Node original)
    {
        // The exhaust remembers its place before the nodes on the body are put back.
        copy.FindInChildren<ExhaustMount>()?.ResolveAnchor();
        if (Find(original) is { IsWarm: true, State.IsStock: false } shaped && Find(copy) is { } body)
        {
            shaped.Binding.RestFollowers(body.attachments);
            if (!Warm(body)) return;
            body.State.Replace(shaped.State.Values);
            body.Binding.Flush();
            CarDecalRenderer.Find(copy)?.AttachBody(body);
            CarDecalRenderer.Find(copy)?.FlushBody();
            CarFabricationRuntime.Find(copy)?.AttachBody(body);
        }
        ExhaustExitHoles.Refresh(copy);
    }

    public static DecodeResult LoadOrStock(Resident resident, string text)
    {
        if (resident.OrNull()?.IsWarm != true) return DecodeResult.BufferSize;
        if (string.IsNullOrWhiteSpace(text))
        {
            resident.UseStock();
            return DecodeResult.Ok;
        }

        if (text == ArchWidening.ShapeName)
        {
            ArchWidening.Apply(resident);
            return DecodeResult.Ok;
        }

        // A text that is too long for any record is not read to its end.
        if (!Convert.TryFromBase64String(text, Scratch, out int length))
        {
            resident.UseStock();
            Report(resident, "body state is not valid base64; showing the stock shell.");
            return DecodeResult.Header;
        }
        DecodeResult result = resident.LoadStateOrStock(Scratch, 0, length);
        if (result != DecodeResult.Ok) Report(resident, $"body state was rejected ({result}); showing the stock shell.");
        return result;
    }

    /// <summary>The shape as text. If it is refused, keep what was saved before.</summary>
    public static bool TryEncode(Resident resident, out string text)
    {
        text = "";
        if (resident.OrNull()?.State is not { } state) return false;
        if (!Codec.TryWrite(state, Scratch, 0, out int length))
        {
            Report(resident, "body state failed validation; the last good save was kept.");
            return false;
        }
        text = Convert.ToBase64String(Scratch, 0, length);
        return true;
    }

    static void WearSculptableMeshes(Resident resident)
    {
        var detail = resident.Node.FindInParents<CarDetail>();
        for (int i = 0; i < resident.PartRenderers.Count; i++)
        {
            MeshRenderer renderer = resident.PartRenderers[i];
            Mesh?[] meshes = resident.Rig.parts[i].Sculptable(detail?.VersionsOf(renderer))
                ?? throw new InvalidOperationException($"The meshes of {renderer.Node.Name} are not those of its bake.");
            detail!.Add(renderer, meshes);
        }
    }

    static void Report(Resident resident, string message)
    {
        string name = resident.OrNull()?.Node.Name ?? "<null>";
        if (Reported.Add(name)) Log.Error($"[Body Sculpt] {name}: {message}");
    }
}
