using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>Cuts the fuel near the redline, again and again, so that the revs bounce.</summary>
struct RevLimiter
{
    /// <summary>It sets in so many revs below the redline.</summary>
    public const float Band = 180f;

    const float Depth01 = 0.045f, PowerLoss = 0.85f;
    const float CutSeconds = 0.055f, FireSeconds = 0.085f, CutAttack = 0.02f, CutRelease = 0.07f, ShareRate = 8f;

    bool isCutting;
    float timer, cut, realShare, shownShare;

    /// <summary>What it leaves of the engine's power.</summary>
    public readonly float PowerShare => 1f - PowerLoss * cut * realShare;
    public readonly float FuelCut01 => cut * shownShare;

    /// <param name="isReal">The real revs have reached the band, not only those that are heard.</param>
    public void Step(bool engages, bool isReal, float dt)
    {
        timer -= dt;
        if (!engages)
        {
            isCutting = false;
            timer = 0f;
        }
        else if (timer <= 0f)
        {
            isCutting = !isCutting;
            timer = isCutting ? CutSeconds : FireSeconds;
        }
        cut = MoveTowards(cut, isCutting ? 1f : 0f, dt / (isCutting ? CutAttack : CutRelease));
        realShare = MoveTowards(realShare, engages && isReal ? 1f : 0f, ShareRate * dt);
        shownShare = MoveTowards(shownShare, engages ? 1f : 0f, ShareRate * dt);
    }

    /// <summary>By how much it holds down the revs that there are, and those that are heard.</summary>
    public readonly (float Real, float Shown) Dips(float range)
    {
        float dip = cut * range * Depth01;
        return (dip * realShare, dip * shownShare);
    }

    /// <summary>It fires again at once.</summary>
    public void Stop() => cut = 0f;
}
