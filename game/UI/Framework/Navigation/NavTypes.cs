namespace Vantor.UI.Framework;

/// <summary>The player's moves wait their turn and may run under a wipe. The game's own never do, and drop a waiting one.</summary>
public enum NavSource { User, System }

/// <summary>What a move does with the screen that it leaves.</summary>
public enum NavHistory { Push, None, Clear }

public enum NavPhase { Booting, Idle, Transitioning }

/// <summary>A screen with pages of its own, which it keeps on the navigator's history.</summary>
public interface IRouteHost
{
    void ApplySubView(int subView, int param, bool back);
}

/// <summary>A screen that needs something set up when "--screen" opens it without the way that leads there.</summary>
public interface IOpensDirectly
{
    /// <summary>Called after binding and before the first show.</summary>
    void PrepareDirectOpen(Arguments arguments);
}
