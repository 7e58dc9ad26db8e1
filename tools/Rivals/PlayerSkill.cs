using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// A novice lifts for corners and fires nitro wherever he is; a regular goes flat out, on a neutral thumb; an expert also slides through
/// tight bends.
/// </summary>
public enum PlayerSkill { Novice, Regular, Expert }

public static class PlayerSkillExtensions
{
    /// <summary>A high thumb costs power, which only a tight bend gives back.</summary>
    const float SlideCurvature = 0.012f;

    public static void Teach(this PlayerSkill skill, SimpleDriver driver)
    {
        driver.pace = skill == PlayerSkill.Novice ? 1f : SimpleDriver.FlatOut;
        if (skill == PlayerSkill.Expert) (driver.cornerBias, driver.biasCurvature) = (1f, SlideCurvature);
    }
}
