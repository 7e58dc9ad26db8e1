/*
 * Plays the story's opening in the real game and checks that the garage guides the player through
 * it. Steps from SeasonWalk bring a new save to the point wanted, the garage is then opened again,
 * and the test follows the guide or opens the paint itself. Progress is read from the story's own
 * records, so a test ends on what the game has noted as done.
 */
using Vantor.App;
using Vantor.Story;
using Vantor.UI.Garage;

namespace Vantor.Tests;

public sealed class GarageStoryTests() : GarageTest("--save new")
{
    static bool Done => PrologueProgress.MissionDone(PrologueProgress.FirstUpgradeMissionId);

    [Fact]
    public void Following_the_guide_washes_services_and_shoes_the_first_car()
    {
        foreach (var step in SeasonWalk.Steps().TakeWhile(step => step.Name != PrologueProgress.FirstUpgradeMissionId)) step.Play();
        Player.Restart("--screen Garage");
        StoryMissionFlow.Start(PrologueProgress.PendingMission, garageLocationEntry: true);
        List<GarageView> sentToWash = [], paidFor = [];
        // The limit makes a guide that leads in circles fail at the assertion below instead of
        // running for ever.
        for (int move = 0; move < 24 && !Done; move++)
        {
            bool inBooth = Garage.Stage.InBooth;
            Conversation.HearOut();
            Assert.True(inBooth == Garage.Stage.InBooth, "the place changed in sight, before a wipe could hide it");
            // Null when nothing is lit, which passes the check below; only a target that was lit
            // and went dark in the wait fails.
            var lit = Garage.MissionGuide.FirstOrDefault();
            Player.Wait(1.5f);
            Assert.True(lit is not { Active: false }, "what was pointed out went dark, and was announced again");
            if (Player.Sees("TAP DETAILING")) sentToWash.Add(Garage.Current);
            // An open popup is paid before anything else is tapped, as it lies over the guide's
            // target.
            if (Player.Popups.IsOpen)
            {
                paidFor.Add(Garage.Current);
                Pay().Wait(1.5f);
            }
            else if (!Done && Garage.MissionGuide is [{ Target: var target }, ..]) Player.CheckScreen().Tap(target.Node);
        }
        Assert.True(Done, $"The guide ended at stage {StoryMissionFlow.StageIndex}.");
        Assert.Equal([GarageView.SideMenu, GarageView.PaintMenu], sentToWash);
        Assert.Equal([GarageView.PaintMenu, GarageView.Performance], paidFor);
        Assert.Equal((false, false), (CarCare.Needs(Car), RimInventory.IsOnStock(CarInventory.ActiveCar)));
    }

    [Fact]
    public void Opening_the_paint_ends_the_tour_and_gives_the_way_back_again()
    {
        // TakeWhile is lazy, so Complete is asked again before each step, after the previous one
        // has been played.
        foreach (var step in SeasonWalk.Steps().TakeWhile(_ => !PrologueProgress.Complete)) step.Play();
        // With these two noted as seen, the paint tour is the one the garage still requires, as
        // the check after the restart confirms.
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.GarageLandmarkSeen);
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.Level2UnlockSeen);
        Player.Restart("--screen Garage").Wait(1.5f);
        Assert.True(EarlyCareerReceipts.PaintTourRequired);
        Open("CUSTOMIZE", "PAINT", "paintButton");
        Assert.Equal((GarageView.Paint, false, true), (Garage.Current, EarlyCareerReceipts.PaintTourPending, Player.Sees("BACK")));
    }
}
