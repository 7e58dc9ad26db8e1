namespace Vantor.Tests.Save;

/// <summary>A fresh save in a folder of its own, with its telemetry collected.</summary>
public abstract class SaveTest : SceneTest
{
    protected SaveTest() => SaveTelemetry.Emitted += Collect;

    protected static SaveCoordinator Live => SaveCoordinator.Current;
    protected static PlayerSaveData Data => SaveCoordinator.Data;
    protected static string Folder => SaveCoordinator.RootDirectory;

    /// <summary>Each report as its name and its values, with blanks between them.</summary>
    protected List<string> Reports { get; } = [];

    public override void Dispose()
    {
        SaveTelemetry.Emitted -= Collect;
        base.Dispose();
    }

    /// <summary>The save as the next start of the game finds it.</summary>
    protected static SaveCoordinator Restart() => SaveCoordinator.OpenActive(Folder, "test");

    protected static bool SetCash(int cash)
    {
        Data.story.cash = cash;
        SaveCoordinator.RequestCommit(SaveReason.Economy);
        return true;
    }

    /// <summary>A generation of some other save.</summary>
    protected static byte[] Generation(int cash, Action<PlayerSaveEnvelope> change = null) =>
        Generation(SaveSerializer.Serialize(new PlayerSaveData { story = { cash = cash } }), change);

    protected static byte[] Generation(string payload, Action<PlayerSaveEnvelope> change = null)
    {
        var envelope = new PlayerSaveEnvelope { lineageId = "elsewhere", commitId = "theirs", revision = 40 };
        change?.Invoke(envelope);
        return SaveSerializer.EncodePayload(payload, envelope);
    }

    void Collect(string name, SaveTelemetry.Field[] fields) =>
        Reports.Add(string.Join(' ', [name, .. fields.Select(field => field.Value)]));
}
