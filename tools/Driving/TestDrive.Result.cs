/*
 * Stages the end of a race: ShowResult, subscribed to the manager's changes of state while the
 * drive is enabled, has the cars posed, hands the poses to the chase camera and then lights the
 * composed spot.
 */
using Vantor.Race;

namespace Vantor.Tools;

// The field parks behind the result, with the spotlight on a winning player.
public sealed partial class TestDrive
{
    static readonly Color WinnerLight = new(1f, 0.84f, 0.42f);

    FinishSpotlight spotlight;

    void ShowResult(GameState state)
    {
        // Comes before the check of the state, so that leaving the result puts the light out as
        // well.
        spotlight?.Hide();
        if (state != GameState.Finished) return;
        RaceSession session = RaceSession.Instance;
        List<StagePose> poses = [];
        List<StagedCar> cast =
        [
            new() { Car = Car },
            .. from rival in session.Standings where !rival.IsPlayer select new StagedCar { Car = rival.Car, Role = StageRole.Rival },
        ];
        if (!RaceEndingDirector.Instance.Compose(cast, poses, out Vector3 focus, out float distance, out Vector3 litPoint,
            out Vector3 litUp))
        {
            ChaseCamera.BeginFinishLookBack();
            return;
        }
        ChaseCamera.BeginFinishStage(focus, distance, poses);
        // Only a rival in first place keeps the light off; an empty list of results does not
        // match, and the light goes on.
        if (session.Results is [{ IsPlayer: false }, ..]) return;
        spotlight ??= Assets.Load<Template>(FinishSpotlight.TemplatePath).Instantiate<FinishSpotlight>(Node);
        spotlight.Show(litPoint, litUp, WinnerLight, instant: false);
        spotlight.SwitchOn();
    }
}
