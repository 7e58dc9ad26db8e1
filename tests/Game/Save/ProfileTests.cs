/*
 * Checks the player's profile: the rules for names, handles with their tags, onboarding after a
 * reset, driving figures and badges. The classes under test are static and carry state from call
 * to call, so the order of calls within a test is part of what it checks. Restart().Root is read
 * where a value must have reached the stored save.
 */
using Vantor.App;
using Vantor.Story;

namespace Vantor.Tests.Save;

public sealed class ProfileTests : SaveTest
{
    [Theory]
    [InlineData("  Eru_7 ", "")]
    [InlineData("Er", "Name must be 3-16 characters.")]
    [InlineData("seventeen-letters", "Name must be 3-16 characters.")]
    [InlineData("Eru-Navo", "Use only letters, numbers, and underscores.")]
    [InlineData("7Eru", "Start the name with a letter.")]
    public void ANameMustKeepTheRules(string typed, string complaint)
    {
        // Spaces at the ends are trimmed before the rules apply. "seventeen-letters" breaks two of
        // them, with 17 characters and a hyphen, and the complaint shows that length is checked
        // first.
        Assert.Equal((complaint == "", complaint), (LocalPlayerProfile.TrySetDisplayName(typed, out string error), error));
        Assert.Equal(complaint == "" ? "Eru_7" : "", Restart().Root.profile.displayName);
    }

    /// <summary>
    /// Tag 0 means none. A mark at the very start does not split, so "#12" stays a name, while
    /// "Eru#10000" loses its tag as too large but is still cut to "Eru".
    /// </summary>
    [Theory]
    [InlineData("Eru#0042", "Eru", 42)]
    [InlineData("a#b#7", "a#b", 7)]
    [InlineData("Eru#", "Eru", 0)]
    [InlineData("#12", "#12", 0)]
    [InlineData("Eru#10000", "Eru", 0)]
    [InlineData(null, "", 0)]
    public void AHandleSplitsAtItsLastMark(string handle, string name, int tag) =>
        Assert.Equal((name, tag), (DriverHandle.NameOf(handle), DriverHandle.TagOf(handle)));

    [Fact]
    public void TheTagBelongsToTheNameThatWasSent()
    {
        Preferences.SetString(LocalPlayerProfile.SyncKey, "{ damaged");
        Assert.Equal(PlayerProfileSyncState.Pending, LocalPlayerProfile.SyncState);
        LocalPlayerProfile.AdoptRemoteName("Eru#0042", "user");
        // Forces the handle and user to be read back from where they are stored.
        LocalPlayerProfile.InvalidateCache();
        Assert.Equal(("Eru#0042", "user"), (LocalPlayerProfile.Handle, LocalPlayerProfile.SyncedUserId));

        LocalPlayerProfile.TrySetDisplayName("Navo", out _);
        // This answer is for "Eru", but the name has become "Navo" since it was sent. It must be
        // ignored, or tag 42 would stick to the wrong name.
        LocalPlayerProfile.MarkSynced("Eru", "user", 42);
        Assert.Equal(("Navo", PlayerProfileSyncState.Pending), (LocalPlayerProfile.Handle, LocalPlayerProfile.SyncState));
        LocalPlayerProfile.MarkSynced("Navo", "user", 7);
        // Changes the name in the save directly. Tag 7 was given to "Navo", so the handle shows
        // none.
        Data.profile.displayName = "FromTheCloud";
        Assert.Equal("FromTheCloud", LocalPlayerProfile.Handle);
    }

    [Fact]
    public void AfterAResetOnlyATypedNameEndsTheOnboarding()
    {
        LocalPlayerProfile.TrySetDisplayName("Eru", out _);
        OnboardingStateMachine.ResetForFreshProgress();
        OnboardingStateMachine.NotifyFirstDriveCompleted();
        OnboardingStateMachine.NotifyDriverNameSaved();
        // Neither a finished drive nor the name saved before the reset moves the state on.
        Assert.Equal(OnboardingState.ChooseStarterCar, OnboardingStateMachine.State);

        OnboardingStateMachine.RequestDriverNameEntry();
        Assert.True(OnboardingStateMachine.IsDriverNameEntryRequested);
        OnboardingStateMachine.NotifyDriverNameSubmitted();
        OnboardingStateMachine.NotifyStarterCarChosen();
        Assert.Equal((true, false), (OnboardingStateMachine.IsComplete, OnboardingStateMachine.IsDriverNameEntryRequested));
    }

    [Fact]
    public void FiguresAddUpByModeTrackAndCar()
    {
        StoryStarterCars.StartNewGame("Citizen");
        Assert.Null(PlayerStats.FavouriteCar);
        var run = new StatsDelta { Started = 1, DistanceMeters = 1500, TopSpeedKmh = 180, ModeId = "sprint", TrackId = "Akebi" };
        PlayerStats.Apply(run);
        // Both runs count in the totals: 2 × 1500 m is 3 km, and the top speed stays at the higher
        // 180. Track "Nowhere" gets no entry, and only this run names a car, so track and odometer
        // show 1500 each.
        PlayerStats.Apply(run with { Wins = 1, TopSpeedKmh = 150, TrackId = "Nowhere", CarInstanceId = CarInventory.ActiveCar.instanceId });

        Assert.Equal(
            (3, 180, 2, 1), (PlayerStats.DistanceKm, PlayerStats.Data.topSpeedKmh, PlayerStats.TotalStarted, PlayerStats.TotalWins));
        Assert.Equal((1500, 1500), (Assert.Single(Restart().Root.stats.tracks).distanceMeters, PlayerStats.FavouriteCar.odometerMeters));
    }

    [Fact]
    public void ABadgeIsWornOnlyWhileItIsHeld()
    {
        Assert.False(ProfileBadges.Wear(4));
        ProfileBadges.SetServerCodes([4, 3, 99, 1]);
        // Codes 3 and 99 are dropped and the rest are sorted.
        Assert.Equal([1, 4], ProfileBadges.Held);
        Assert.True(ProfileBadges.Wear(4));
        ProfileBadges.SetServerCodes(null);
        // Losing the badge hides it without forgetting the choice: once 4 is held again, it is
        // worn without another call to Wear.
        Assert.Equal(0, ProfileBadges.Worn);
        ProfileBadges.SetServerCodes([4]);
        Assert.Equal(4, ProfileBadges.Worn);
    }
}
