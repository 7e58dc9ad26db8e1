namespace Vantor.Save;

/// <summary>Gold, and what was bought for good.</summary>
public sealed class ClubSaveData
{
    public int gold;
    public List<string> permanentEntitlementIds = [];
    public List<string> appliedVerifiedGrantIds = [];

    internal void Normalize()
    {
        permanentEntitlementIds ??= [];
        appliedVerifiedGrantIds ??= [];
    }
}
