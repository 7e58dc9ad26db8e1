using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Places;
using Vantor.UI.Hud;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// A car that was just bought is shown off: alone with its name in a dark garage, until the lamps come on over it.
public sealed partial class GarageScreenView
{
    const float InterfaceBackSeconds = 0.3f;

    [Authored] OpacityGroup interfaceGroup;
    [Authored] CalledTitle arrivalTitle;
    [Authored] Button skipArrivalButton;

    float? sinceArrival;

    /// <summary>Lets the car answer to work that was done on it, or to being chosen.</summary>
    public void ShowWorkDone(bool onEngine = false) => WorkFlourish.Play(Stage.PreviewCar, revs: onEngine);

    public void ShowWorkPaid(bool onEngine = false)
    {
        UIAudio.Play(UICue.Purchase);
        ShowWorkDone(onEngine);
    }

    void BeginArrival()
    {
        sinceArrival = 0f;
        LampsComingOn.Show(0f);
        ShowInterface(0f);
    }

    void TickArrival(float dt)
    {
        if (sinceArrival is not { } before || IsTransitionCovered) return;
        float now = before + dt;
        sinceArrival = now;
        LampsComingOn.Show(now);
        if (before < LampsComingOn.CarLitAt && now >= LampsComingOn.CarLitAt)
        {
            arrivalTitle.Call("IT'S YOURS", SelectionState.SelectedCar.DisplayName, CornerNoteSettings.ReducedMotion);
            ShowWorkDone(onEngine: true);
        }
        if (Input.WasTapKeyPressed) arrivalTitle.Skip();
        arrivalTitle.Tick(dt);
        if (now > LampsComingOn.CarLitAt) ShowInterface(1f - arrivalTitle.SecondsLeft / InterfaceBackSeconds);
        if (now > LampsComingOn.Seconds && arrivalTitle.SecondsLeft <= 0f) EndArrival();
    }

    void EndArrival()
    {
        if (sinceArrival == null) return;
        LampsComingOn.Finish();
        arrivalTitle.Hide();
        ShowInterface(1f);
        sinceArrival = null;
    }

    void ShowInterface(float alpha)
    {
        interfaceGroup.Alpha = alpha;
        interfaceGroup.BlocksRaycasts = alpha >= 1f;
        skipArrivalButton.Node.Active = alpha < 1f;
    }
}
