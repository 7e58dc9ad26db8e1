/*
 * Turns a ghost's stored build into a request for a preview picture. The overloads for file bytes
 * and for snapshot JSON both reduce their input to a GhostMetadata and hand it to the third, which
 * looks up the car and its parts.
 */
using Vantor.Car.Preview;
using Vantor.Online;

namespace Vantor.Replay;

// Pictures of the car that set a time. They show its usual tyres.
public sealed partial class GhostCar
{
    public static bool TryBuildPreviewRequest(byte[]? bytes, out CarPreviewRequest request, bool isOwn = false)
    {
        request = default;
        return TryReadMetadata(bytes, out GhostMetadata metadata) && TryBuildPreviewRequest(metadata, out request, isOwn);
    }

    public static bool TryBuildPreviewRequest(string? snapshotJson, out CarPreviewRequest request, bool isOwn = false) =>
        TryBuildPreviewRequest(WireJson.ReadOrDefault<GhostMetadata>(snapshotJson), out request, isOwn);

    public static bool TryBuildPreviewRequest(GhostMetadata build, out CarPreviewRequest request, bool isOwn = false)
    {
        request = default;
        // A car id that the registry does not know gives false and a default request, because the
        // parts are resolved against the car.
        if (ContentRegistry.GetCarById(build.CarId) is not { } car) return false;
        request = new CarPreviewRequest(
            car, ResolveWheel(build, car), ResolveLook(build, isOwn) with { Tires = TireSettings.Default }, CarPreviewAngle.Default,
            GarageCustomizationStore.DeserializeDecals(build.DecalsJson), ResolveExhaust(build, car),
            ContentRegistry.GetSpoilerById(build.SpoilerId), overrideSpoiler: true, bodyState: build.BodyState);
        // The request stays filled in even when this is false, so callers must go by the result.
        return request.IsValid;
    }
}
