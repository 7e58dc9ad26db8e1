namespace Vantor.Race;

/// <summary>One of the helpers that live beside the <see cref="GameManager"/>. There is one of each: a second removes itself.</summary>
public abstract class RaceService<T> : Component where T : RaceService<T>
{
    public static T Instance { get; private set; }

    protected override void OnCreate()
    {
        if (Instance.IsAlive()) Node.Destroy();
        else Instance = (T)this;
    }

    protected override void OnDestroy()
    {
        if (Instance == this) Instance = null!;
    }
}
