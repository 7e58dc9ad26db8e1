namespace Vantor.Race;

/// <summary>The tuning of chase mode, in metres and seconds.</summary>
public sealed class ChaseModeSettings : Asset
{
    static ChaseModeSettings? cached;

    public float spawnAheadMinimum = 110f, spawnAheadMaximum = 220f;

    /// <summary>A share of the view: a point this near its edge still counts as seen.</summary>
    public float spawnViewportMargin = 0.15f;
    public float caughtFadeSeconds = 0.5f, minimumPlayerSpeedForSpawn = 10f;

    // A far rival drives slower than the player, so that they meet.
    public float rendezvousClosingSpeed = 7f, minimumRendezvousSpeed = 16f, rendezvousCapResponse = 18f, caughtRivalSpeed = 8f;

    public float escapeDistance = 58f, escapeRecoveryDistance = 50f, escapeGraceSeconds = 5f;
    public float passCarLengths = 1f, passConfirmationSeconds = 0.6f;

    /// <summary>The road that the player may use on each rival.</summary>
    public float rivalRoadMetres = 4000f;

    public float packGap = 100f, packGapGain = 1.2f, packMaxCorrection = 6f, packSwapBehind = 3f;

    /// <summary>How much more pressure each further rival can take, outside a pack.</summary>
    public float[] ladderBudgetScale = [1f, 2f, 3.5f];

    // In a finite chase a rival tires as the road runs out.
    public float fatigueStartRoadLeft = 500f, fatigueFullRoadLeft = 150f;
    public float fatigueHeadroom = 4f, fatigueClosingSpeed = 6f, fatigueMinimumSpeed = 12f, fatiguePower = 0.6f;

    public int perfectAiAtRival = 6, maximumCarTierAtRival = 7, topCarPoolSize = 3;
    public float difficultyRampExponent = 0.6f;

    public long baseBounty = 10000, bountyStep = 1500, maximumBounty = 50000;
    public float minimumRewardFactor = 0.12f;

    /// <summary>The share of the bounty, by the share of the road that was used.</summary>
    public Curve rewardCurve = new(new(0f, 1f), new(0.25f, 0.8f), new(0.5f, 0.55f), new(0.75f, 0.3f), new(1f, 0.12f));

    public float catchSlowMotionScale = 0.4f;
    public float catchSlowMotionEaseSeconds = 0.06f, catchSlowMotionHoldSeconds = 0.16f, catchSlowMotionRecoverSeconds = 0.34f;

    public static ChaseModeSettings Load()
    {
        cached ??= Assets.Load<ChaseModeSettings>(nameof(ChaseModeSettings));
        if (cached == null) Log.Warning("[CHASE] ChaseModeSettings is missing; using safe defaults.");
        return cached ??= new ChaseModeSettings();
    }

    public float RewardFactor(float roadUsed01) => Maths.Clamp01(MathF.Max(minimumRewardFactor, rewardCurve.Evaluate(roadUsed01)));

    public long AwardForCatch(int rivalNumber, float roadUsed01)
    {
        double bounty = Math.Min(maximumBounty, baseBounty + (double)Math.Max(0, bountyStep) * Math.Max(0, rivalNumber - 1));
        return Math.Max(1, long.CreateSaturating(Math.Round(bounty * RewardFactor(roadUsed01))));
    }
}
