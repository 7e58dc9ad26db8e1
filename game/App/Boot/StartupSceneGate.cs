namespace Vantor.App;

/// <summary>Holds back the services that have nothing to do until the boot scene is gone.</summary>
public static class StartupSceneGate
{
    public const string BootSceneName = "Boot";

    static Runner? runner;

    public static bool IsBooting => Scenes.ActiveName == BootSceneName;

    /// <summary>At once, unless the boot scene is running.</summary>
    public static void RunAfterBoot(Action action)
    {
        if (action == null) return;
        if (!IsBooting)
        {
            action();
            return;
        }
        if (!runner.IsAlive())
        {
            runner = new Node("[Deferred Startup]").Add<Runner>();
            runner.Node.KeepAcrossScenes();
        }
        runner.Deferred += action;
    }

    sealed class Runner : Component
    {
        public Action? Deferred { get; set; }

        protected override void OnFirstFrame() => StartRoutine(RunWhenBooted());

        IEnumerator RunWhenBooted()
        {
            while (IsBooting) yield return null;
            yield return null;
            yield return null;
            runner = null;
            Deferred.Raise();
            Node.Destroy();
        }
    }
}
