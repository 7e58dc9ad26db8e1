using Vantor.AI;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// People with their thumb on the bar, all flat out. The better one is, the sooner the thumb is where it should be. A novice also thinks
/// late of his nitro and fires it wherever he is, and an expert slides through tight bends.
/// </summary>
public enum PlayerSkill { Novice, Regular, Expert }

public static class PlayerSkillExtensions
{
    /// <summary>A high thumb costs power, which only a tight bend gives back.</summary>
    const float SlideCurvature = 0.012f;

    const float ForgetfulSeconds = 3f, SpeedInHand = 1.08f;

    /// <summary>Takes the wheel from the simple driver, who from now on only tells where the thumb should be.</summary>
    public static void Teach(this PlayerSkill skill, SimpleDriver driver)
    {
        driver.pace = SimpleDriver.FlatOut;
        if (skill == PlayerSkill.Expert) (driver.cornerBias, driver.biasCurvature) = (1f, SlideCurvature);
        driver.Node.Add(new LateThumb(driver, skill.LateSeconds()));
    }

    /// <summary>Whether he would fire here if nobody were in the way.</summary>
    public static bool Fires(this PlayerSkill skill, CarController_V2 car, RaceTrackData track, float readySeconds)
    {
        if (skill == PlayerSkill.Novice) return readySeconds > ForgetfulSeconds;
        // With shots to spare, a shorter straight will do.
        bool worthASpareOne = car.Nitro.ReadyShots > 1 && track.ApproachSpeedAt(car.RoadDistance + car.ActualSpeed) > SpeedInHand * car.ActualSpeed;
        return worthASpareOne || RivalNitroPilot.OpenRoadAhead(track, car, car.Nitro);
    }

    static float LateSeconds(this PlayerSkill skill) => skill switch
    {
        PlayerSkill.Novice => 0.24f,
        PlayerSkill.Regular => 0.15f,
        _ => 0.06f,
    };
}
