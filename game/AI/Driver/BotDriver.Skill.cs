using static Vantor.Engine.Maths;

namespace Vantor.AI;

// What the driver can do, and how a car close behind unsettles him.
public sealed partial class BotDriver
{
    const float PressureRange = 28f, PressureSeconds = 1.5f;

    /// <summary>How much a car close behind unsettles the driver.</summary>
    public float Pressure01 { get; private set; }

    float LineSkill => SkillUnderPressure(0.12f, Settings.minimumLineSkill);
    float CorneringSkill => SkillUnderPressure(0.1f, Settings.minimumCorneringSkill);
    float BrakingSkill => SkillUnderPressure(0.1f, Settings.minimumBrakingSkill);

    float SkillUnderPressure(float loss, float leadFloor) => Clamp01(MathF.Max(Skill - loss * Pressure01, IsDriftLead ? leadFloor : 0f));

    void UpdatePressure(float dt)
    {
        float felt = (1f - Skill) * Clamp01(1f - ChaserGap / PressureRange);
        Pressure01 = Smooth.Towards(Pressure01, felt, 1f / PressureSeconds, dt);
    }
}
