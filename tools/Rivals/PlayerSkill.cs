using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// People with their thumb on the bar, all flat out. The better one is, the sooner the thumb is where it should be. A novice also fires
/// nitro wherever he is, and an expert slides through tight bends.
/// </summary>
public enum PlayerSkill { Novice, Regular, Expert }

public static class PlayerSkillExtensions
{
    /// <summary>A high thumb costs power, which only a tight bend gives back.</summary>
    const float SlideCurvature = 0.012f;

    /// <summary>Takes the wheel from the simple driver, who from now on only tells where the thumb should be.</summary>
    public static void Teach(this PlayerSkill skill, SimpleDriver driver)
    {
        driver.pace = SimpleDriver.FlatOut;
        if (skill == PlayerSkill.Expert) (driver.cornerBias, driver.biasCurvature) = (1f, SlideCurvature);
        driver.Node.Add(new LateThumb(driver, skill.LateSeconds()));
    }

    static float LateSeconds(this PlayerSkill skill) => skill switch
    {
        PlayerSkill.Novice => 0.24f,
        PlayerSkill.Regular => 0.15f,
        _ => 0.06f,
    };
}
