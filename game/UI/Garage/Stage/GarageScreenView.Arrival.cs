using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Places;

namespace Vantor.UI.Garage;

// A car that was just bought is shown off: the garage lies dark until its lamps come on over it.
public sealed partial class GarageScreenView
{
    float? sinceArrival;

    /// <summary>Lets the car answer to work that was done on it, or to being chosen.</summary>
    public void ShowWorkDone(bool onEngine = false) => WorkFlourish.Play(PreviewCar, revs: onEngine);

    public void ShowWorkPaid(bool onEngine = false)
    {
        UIAudio.Play(UICue.Purchase);
        ShowWorkDone(onEngine);
    }

    void BeginArrival()
    {
        sinceArrival = 0f;
        LampsComingOn.Show(0f);
    }

    void TickArrival(float dt)
    {
        if (sinceArrival is not { } before || IsTransitionCovered) return;
        float now = before + dt;
        sinceArrival = now;
        LampsComingOn.Show(now);
        if (before < LampsComingOn.CarLitAt && now >= LampsComingOn.CarLitAt)
        {
            UIAudio.Play(UICue.RewardReveal);
            ShowWorkDone(onEngine: true);
        }
        if (now > LampsComingOn.Seconds) EndArrival();
    }

    void EndArrival()
    {
        if (sinceArrival != null) LampsComingOn.Finish();
        sinceArrival = null;
    }
}
