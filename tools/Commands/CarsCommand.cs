/*
 * Prints a table in columns of fixed width: the registry's cars by rising performance score, then
 * the trucks, which are loaded separately and follow unsorted under the class "Work".
 */
namespace Vantor.Tools;

public sealed class CarsCommand : ICommand
{
    public string Name => "cars";
    public string Purpose => "Lists the cars from slow to fast, with their ratings stock and fully built.";
    public string Usage => "";

    public int Run(Arguments arguments)
    {
        // The widths repeat those in Print, and both must change together. The last four headings
        // rely on the order of the rating kinds.
        Console.WriteLine($"{"id",-13}{"name",-20}{"class",-10}{"price",6}  {"drive",-6}{"engine",-9}{"hp",3}{"Nm",5}{"kg",6}{"gears",6}"
            + $"{"geared km/h",12}{"score",6}{"speed",9}{"handling",9}{"accel.",9}{"braking",9}");
        foreach (var car in ContentRegistry.Cars.OrderBy(RivalGenerator.CarPerformanceScore)) Print(car, car.MarketBand.ToString());
        foreach (var truck in Assets.LoadAll<CarDefinition>("Trucks")) Print(truck, "Work");
        return 0;
    }

    static void Print(CarDefinition car, string carClass)
    {
        var plan = CarUpgradePlan.For(car);
        // An empty list of upgrades gives the stock rating. Each entry is 5 + 2 + 2 = 9 characters
        // wide, like its heading.
        var ratings = Enum.GetValues<CarPerformanceRatingKind>().Select(kind =>
            $"{CarPerformanceRatings.Evaluate(car, kind, []),5:0} >{CarPerformanceRatings.Evaluate(car, kind, plan.FullBuild()),2:0}");
        Console.WriteLine($"{car.Id,-13}{car.DisplayName,-20}{carClass,-10}{car.DealerPrice,6}  {car.Drivetrain,-6}{plan.FactoryPath,-9}"
            + $"{car.EnginePowerHp,3}{car.PeakTorqueNm,5}{car.WeightKg,6}{car.GearCount,6}"
            + $"{CarPerformanceRatings.GearedTopSpeedKmh(car),12:0}{RivalGenerator.CarPerformanceScore(car),6:0}{string.Concat(ratings)}");
    }
}
