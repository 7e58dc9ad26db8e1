namespace Vantor.Economy;

/// <summary>Holds reports about coupons back until the change has reached the disk, and drops them if it never does.</summary>
public static class CouponEvents
{
    static readonly List<Action> pending = [];

    static CouponEvents()
    {
        SaveCoordinator.Committed += _ => RunPending();
        SaveCoordinator.DataReplaced += pending.Clear;
        GameLoop.Resetting += pending.Clear;
    }

    public static void AfterCommit(Action action)
    {
        if (action != null) pending.Add(action);
    }

    static void RunPending()
    {
        Action[] due = [.. pending];
        pending.Clear();
        foreach (var action in due) action.Raise();
    }
}
