using Vantor.AI;
using Vantor.Car.Effects;
using Vantor.Car.Look;

namespace Vantor.Race;

/// <summary>A rival that comes between the camera and the player's car dissolves, so that the road stays in sight. So does one that an arrival leaves out.</summary>
public sealed class NearCarFade : Component
{
    /// <summary>From the lens to the rival's middle line: nearer it is gone, farther it is whole. A car alongside stays whole.</summary>
    const float GoneWithin = 2.5f, WholeBeyond = 3.3f, HalfLength = 2f;

    readonly Dictionary<BotDriver, Look> seen = [];

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnLateFrame()
    {
        // After a race its rivals are still listed, and each would keep the whole road in memory.
        if (RaceSession.Instance?.Bots is not [var first, ..] bots || !first.IsAlive() || GameManager.GameplayCamera is not { } camera)
        {
            seen.Clear();
            return;
        }
        for (int i = 0; i < bots.Count; i++) Fade(bots[i], camera);
    }

    void Fade(BotDriver bot, ChaseCameraController camera)
    {
        if (!bot.IsAlive()) return;
        Vector3 lens = camera.Node.Position, reach = bot.Node.Forward * HalfLength, middle = bot.Node.Position;
        float distance = Vector3.Distance(lens, Spheres.ClosestOnSegment(lens, middle - reach, middle + reach));
        bool follows = !camera.ListenAtLens && camera.Target != bot.Node;
        float fade = camera.LeavesOut(bot.Node) ? 1f : follows ? 1f - Maths.SmoothRamp(GoneWithin, WholeBeyond, distance) : 0f;
        if (!seen.TryGetValue(bot, out Look look))
        {
            if (fade <= 0f) return;
            seen[bot] = look = new Look(bot.Node);
        }
        look.Show(fade);
    }

    sealed class Look(Node car)
    {
        readonly Renderer[] renderers = [.. car.FindAllInChildren<Renderer>()];
        readonly CarGroundShadowController shadow = car.FindInChildren<CarGroundShadowController>();
        readonly LampGlowController[] glows = [.. car.FindAllInChildren<LampGlowController>()];

        float shown;

        public void Show(float fade)
        {
            if (fade == shown) return;
            shown = fade;
            CarDitherFade.Set(renderers, fade);
            shadow?.SetOpacityScale(1f - fade);
            foreach (LampGlowController glow in glows) glow.SetFadeMultiplier(1f - fade);
        }
    }
}
