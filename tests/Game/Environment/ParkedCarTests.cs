using Vantor.Environment;
using Vantor.Story;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Tests;

public class ParkedCarTests : SceneTest
{
    /// <summary>The tyre shop's bay is part of its model; the ground there is the town's own.</summary>
    [Fact]
    public void ACarStandsOnTheTyreShopsBayUnlessItIsLentForTheRace()
    {
        CarController_V2[] Parked()
        {
            var road = LevelTrack.Spawn("Dadoruri");
            var cars = road.Node.FindInChildren<LotParkedVehicles>().Node.FindAllInChildren<CarController_V2>().ToArray();
            Assert.All(cars, car =>
            {
                Assert.True(Physics.Raycast(car.Node.Position + Vector3.Up * 3f, Vector3.Down, out _, 6f));
                Assert.False(car.Enabled);
                Assert.True(car.Node.FindInChildren<Body>().IsKinematic);
            });
            road.Node.DestroyNow();
            return cars;
        }

        Assert.Single(Parked());

        StoryRaceContext.Begin(new RaceConfig { LoanerCar = ContentRegistry.GetCarById("Gazelle") });
        Assert.Empty(Parked());
        StoryRaceContext.Clear();
    }
}
