using Vantor.UI.Rewards;

namespace Vantor.Tools;

/// <summary>Brings about the game's celebrations, for pictures, benches and tests.</summary>
public static class RewardScenes
{
    /// <summary>Earns what is needed for so many levels more, and a little.</summary>
    public static void GainLevels(int levels) =>
        StoryEconomy.AddXp((int)PlayerProgression.XpRequiredForLevel(StoryEconomy.Level + levels) - StoryEconomy.Xp + 40);

    public static WheelSpinPrize PrizeOf(WheelSpinPrizeKind kind) => WheelSpinPool.Prizes.First(prize => prize.Kind == kind);

    /// <summary>Drives enough for any day's missions to be done.</summary>
    public static void CompleteMissions()
    {
        DailyMissions.AddContinuousProgress(distanceMeters: 1e6f, activeSeconds: 1e5f, driftMeters: 1e5f, validDrifts: 1000);
        foreach (DailyMissionMode mode in Enum.GetValues<DailyMissionMode>())
        {
            for (int race = 0; race < 12; race++) DailyMissions.RecordRaceCompleted(mode);
        }
    }

    /// <param name="scene">level N, prize KIND, booster COUNT, spin TYPE, missions some, missions all, or list.</param>
    public static ScriptedPlayer Play(string scene, Arguments arguments)
    {
        string[] words = scene.Split(' ');
        var player = ScriptedPlayer.Boot(arguments.With("save", arguments.Get("save", "mid")).With("screen", "MainMenu"));
        switch (words)
        {
            case ["level", var level]:
                LevelUpPopup.Show(LevelUpRequest.FromEconomy(int.Parse(level) - 1, int.Parse(level)));
                return player.WaitUntil(() => RewardOverlays.AnyVisible, "the level-up");
            case ["prize", var kind]:
                RewardPopup.Show(PrizeOf(Enum.Parse<WheelSpinPrizeKind>(kind, ignoreCase: true)));
                return player;
            case ["booster", var count]:
                BoosterWallet.Grant(BoosterType.Silver, int.Parse(count), "makers");
                BoosterPopup.Show();
                return player.Settle();
            case ["spin", var type]:
                WheelSpinWallet.Add(Enum.Parse<WheelSpinType>(type, ignoreCase: true), 2);
                WheelSpinWallet.AcknowledgeSpecialGrant();
                player.Navigator.OpenWheelSpin();
                return player.Settle();
            case ["missions", var done]:
                RaceForMissions(complete: done == "all");
                player.Navigator.ShowDailyMissionsAfterRace(null);
                return player.Frame();
            case ["list"]:
                DailyMissionPopup.Show();
                return player.Settle();
            default:
                throw player.Failure($"There is no celebration \"{scene}\"");
        }
    }

    static void RaceForMissions(bool complete)
    {
        DailyMissionSession.Begin();
        DailyMissions.AddContinuousProgress(distanceMeters: 1900f, activeSeconds: 130f, driftMeters: 240f, validDrifts: 2);
        DailyMissions.RecordRaceCompleted(DailyMissionMode.Career);
        if (complete) CompleteMissions();
        DailyMissionSession.End();
    }
}
