using Vantor.Audio;
using Vantor.Online;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;

namespace Vantor.App;

/// <summary>What the game does on its way to the first frame, stage by stage.</summary>
public static class GameStartup
{
    public static Startup Stages => new()
    {
        StaticResets =
        [
            ArcadeTextPalette.ResetGpuStatics,
            ArcadeText.ResetStatics,
        ],
        BeforeFirstScene =
        [
            ShaderWarmup.Prepare,
            LocalizationBootstrap.Boot,
            RemoteTuning.EnsureLoaded,
            GraphicsProfileController.Initialize,
            VhsEffect.ApplyLaunchState,
            VantorAnalytics.StartBeforeFirstScene,
            GaugeFaceInventory.Hook,
            AdsService.Boot,
            UiShaderClock.Install,
            LightingGlobals.Install,
            CarAudioRecovery.Install,
        ],
        AfterFirstScene =
        [
            SaveRuntime.Boot,
            CloudSyncRuntime.Boot,
            ProfileBadges.Install,
            BadgeGifts.Install,
            GiftNotice.Install,
            SideWorkClock.Install,
            ContextualTutorialService.ResetStatics,
            OnlineStartup.Install,
            UpdateNotice.Install,
            RewardPopup.Bootstrap,
            LevelUpPopup.Bootstrap,
            GameAudio.Install,
        ],
    };
}
