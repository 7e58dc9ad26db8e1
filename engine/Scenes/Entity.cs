using System.Diagnostics.CodeAnalysis;

namespace Vantor.Engine;

/// <summary>Anything that has an id and can be destroyed while others still refer to it: nodes, components and assets.</summary>
public abstract class Entity
{
    static int lastId;

    /// <summary>Never zero, and rising in order of creation. What was loaded without a constructor gets its own when first asked.</summary>
    public int Id { get => field != 0 ? field : field = Interlocked.Increment(ref lastId); } = Interlocked.Increment(ref lastId);

    internal bool IsDoomed { get; private set; }
    internal bool IsDestroyed { get; private protected set; }

    /// <summary>Destroys this at the end of the frame. Until then it is alive, and searches still find it.</summary>
    public void Destroy()
    {
        if (IsDoomed || IsDestroyed) return;
        IsDoomed = true;
        Scheduler.Doom(this);
    }

    /// <summary>Destroys this before the call returns.</summary>
    public abstract void DestroyNow();
}

public static class Liveness
{
    /// <summary>False for null and for what has been destroyed. Also works on a component that is held by an interface.</summary>
    public static bool IsAlive([NotNullWhen(true)] this object? thing) => thing is Entity entity ? !entity.IsDestroyed : thing != null;

    /// <summary>The thing while it is alive, else null, so that <c>?.</c> and <c>??</c> can follow.</summary>
    public static T? OrNull<T>(this T? thing) where T : class => thing.IsAlive() ? thing : null;
}
