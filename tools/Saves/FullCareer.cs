using Vantor.Car;
using Vantor.Data;
using Vantor.Economy;
using Vantor.Save;

namespace Vantor.Tools;

/// <summary>Fills the current save as months of play would: every car owned, built and covered in stickers, every record set.</summary>
public static class FullCareer
{
    const int StickersPerCar = 24;
    const int ItemsPerCar = 20;
    const int Courses = 30;    // twelve stages and three loops, both ways

    public static void Fill() => SaveCoordinator.Transact(SaveReason.Debug, () =>
    {
        var random = new Random(7);
        var data = SaveCoordinator.Data;
        (data.story.initialized, data.story.cash, data.story.xp, data.club.gold) = (true, 184_250, 96_400, 720);
        data.story.grantedCashTransactionIds.AddRange(Ids(random, 400));
        data.story.grantedWheelSpinTransactionIds.AddRange(Ids(random, 200));
        data.club.appliedVerifiedGrantIds.AddRange(Ids(random, 512));
        foreach (var car in ContentRegistry.Cars)
        {
            Own(car, random);
            SetRecords(data.records, car, random);
        }
    });

    static void Own(CarDefinition car, Random random)
    {
        var story = SaveCoordinator.Data.story;
        var owned = new OwnedCarData { instanceId = Id(random), carId = car.Id, odometerMeters = random.Next(900_000) };
        story.ownedCars.Add(owned);
        story.ownedItems.AddRange(Ids(random, ItemsPerCar).Select(id => new OwnedItemData
        {
            instanceId = id,
            definitionId = ContentRegistry.Wheels[random.Next(ContentRegistry.Wheels.Length)].Id,
            acquiredUtcTicks = random.NextInt64(),
            settings = [new() { key = "rim_finish", value = "chrome" }, new() { key = "rim_color", value = $"pc-{random.Next(22)}-5" }],
        }));

        using var scope = CarLoadoutKey.Use(owned);
        var look = new BotDriverDefinition();
        look.ConfigureGeneratedRuntime(RivalGenerator.CreateFromSeed(random.Next(), random.NextSingle()));
        look.SetGarageCar(car);
        look.Decals.AddRange(Enumerable.Range(0, StickersPerCar).Select(_ => Sticker(random)));
        look.WriteToGarageStore();
        CarPerformanceStore.SetPurchased(car, CarUpgradePlan.For(car).FullBuild().Select(part => part.Id));
    }

    static DecalPlacement Sticker(Random random) => new()
    {
        StickerId = $"sticker_{random.Next(200)}",
        AnchorDirection = new Xorshift((uint)random.Next()).OnSphere(),
        RotationDegrees = random.Range(0, 360),
        SizeFraction = random.NextSingle(),
    };

    static void SetRecords(LocalRecordSaveData records, CarDefinition car, Random random)
    {
        for (int course = 0; course < Courses; course++)
        {
            string key = $"Vuzezad.s{course}";
            records.timed.Add(new() { trackKey = key, carId = car.Id, seconds = random.Range(60, 300), at = random.Next() });
            records.drift.Add(new() { trackKey = key, carId = car.Id, score = random.Next(90_000), at = random.Next() });
        }
    }

    static string Id(Random random) => random.GetHexString(32, lowercase: true);

    static IEnumerable<string> Ids(Random random, int count) => Enumerable.Range(0, count).Select(_ => Id(random));
}
