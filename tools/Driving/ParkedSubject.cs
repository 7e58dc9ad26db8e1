/*
 * Pictures the cars in their finish pose at chosen distances along a stage, and joins the pictures
 * into one sheet. The drive is opened once and run for a second on autopilot; then the same cars
 * and camera are moved from place to place.
 */
using Vantor.Race;

namespace Vantor.Tools;

/// <summary>The field as it stands behind the results, wherever on the road a race has ended.</summary>
public sealed class ParkedSubject : IPictureSubject
{
    const int LeadInFrames = 3;

    public string Name => "parked";
    public string Example => "vuzezad-s2+400,460 --rivals 2";
    public Int2 Size => new(324, 648);

    public Texture Draw(string what, Arguments arguments)
    {
        // "vuzezad-s2+400,460" gives the stage and two places. Without a plus there are no places,
        // and so no pictures.
        string[] parts = what.Split('+');
        TestDrive drive = TestDrive.Open(DriveSetup.From(parts[0], arguments) with { Rivals = arguments.Get("rivals", 2) });
        drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(1f);
        // The loop goes over a copy, so the running canvases may change while they are switched
        // off.
        foreach (Canvas hud in Canvases.Running.ToArray()) hud.Enabled = false;
        StagedCar[] cast =
        [
            new() { Car = drive.Car },
            .. from rival in RaceSession.Instance.Standings where !rival.IsPlayer select new StagedCar { Car = rival.Car, Role = StageRole.Rival },
        ];
        var places = parts.ElementAtOrDefault(1)?.Split(',').Select(float.Parse) ?? [];
        // The spread finishes one place, capture included, before it poses the next, which matters
        // because all places share one cast.
        Texture[] pictures = [.. places.Select(place =>
        {
            FinishStage.Pose(drive.Road, cast, place, out Vector3 focus, out float distance, out _, out _, out _);
            drive.ChaseCamera.BeginFinishStage(focus, distance, cast.Select(static member => member.Root));
            for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
            return Pictures.Capture();
        })];
        return Pictures.Sheet(pictures, arguments.Get("columns", 8));
    }
}
