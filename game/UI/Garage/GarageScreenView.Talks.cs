namespace Vantor.UI.Garage;

public sealed partial class GarageScreenView
{
    // The first line is about what was just fitted; from the second on, whoever talks stands before the whole car.
    void OnTalkGoesOn(DialogueDefinition dialogue, int line)
    {
        if (line == 1 && !Stage.InBooth && !Leaving) Stage.GarageCamera.OrNull()?.SetViewAngle(CameraKeyFor(GarageView.CarList), immediate: false);
    }

    void OnTalkOver(DialogueDefinition dialogue)
    {
        if (!Stage.InBooth && !Leaving) Stage.GarageCamera.OrNull()?.SetViewAngle(CameraKeyFor(Current), immediate: false);
    }
}
