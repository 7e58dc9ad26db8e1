using Vantor.UI.Garage;

namespace Vantor.Tools;

/// <summary>Views of the garage side by side, the held ones too. Options: --save NAME. What is wrong with one is printed.</summary>
public sealed class GarageSubject : IPictureSubject
{
    const float OpeningSeconds = 1.6f;

    // These ask for a choice before they open.
    static readonly GarageView[] OtherwiseEntered =
        [GarageView.BotDriverPick, GarageView.BotCarPick, GarageView.StarterCarPick, GarageView.SplashCarPick];

    /// <summary>All that open by themselves.</summary>
    public static IEnumerable<GarageView> Views => Enum.GetValues<GarageView>().Except(OtherwiseEntered);

    public string Name => "garage";
    public string Example => "all, Paint,Body,Tires [--save mid] [--columns 6]";
    public Int2 Size => new(486, 972);

    public Texture Draw(string what, Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        var player = ScriptedPlayer.Boot(arguments.With("screen", "Garage").With("open-held", "").With("save", arguments.Get("save", "mid")));
        SelectionState.SetSelectedHanger(HangerMountPosition.Front, ContentRegistry.Hangers[0]);
        player.View<GarageScreenView>().NotifyCustomizationChanged();
        IEnumerable<GarageView> views = what == "all" ? Views : what.Split(',').Select(Enum.Parse<GarageView>);
        List<Texture> pictures = [.. views.Select(view => Draw(player, view))];
        return Pictures.Sheet(pictures, Math.Min(pictures.Count, arguments.Get("columns", 6)));
    }

    static Texture Draw(ScriptedPlayer player, GarageView view)
    {
        player.View<GarageScreenView>().Push(view);
        Texture picture = player.Settle().Wait(OpeningSeconds).Picture(leadInFrames: 12);
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{view}: {fault}");
        return picture;
    }
}
