/*
 * Measures what a row of parked cars adds to a night frame, first for the nearest car alone and
 * then for all of them, and times the generation of one model. Place sets up each car with a
 * detail level that fits its distance. Added draws frames with and without the cars by moving them
 * out of sight and back, and gives the median difference.
 */
using Vantor.Bakery.Cars;
using Vantor.Car.Look;

namespace Vantor.Tools;

/// <summary>What the cars alone add to a night frame, and how long one takes to generate.</summary>
public sealed class CarsBench : IBench
{
    const int Frames = 300;
    const float OutOfSight = -500;

    /// <summary>
    /// The order counts: the first is the player's car in full detail, and later ones stand further
    /// away with less.
    /// </summary>
    static readonly string[] Field = ["Citizen", "GT4R", "Falcon", "Akira", "RTI", "Lissa", "TR86", "TRI-7"];

    public string Name => "cars";

    public void Run(Arguments arguments)
    {
        Screen.Size = new Int2(540, 1080);
        CarSubject.LightAs(TrackTimeOfDay.Night);
        new Node("Camera").Add(new Camera { fieldOfView = 70 }).Node.SetPose(new(0, 2.4f, -6.5f), Turn.AboutRight(10));

        Node[] cars = [.. Enumerable.Range(0, Field.Length).Select(Place)];
        Bench.Report("cars: the player's car in a frame", Added(cars, 1), "ms");
        Bench.Report("cars: eight cars in a frame", Added(cars, cars.Length), "ms");

        // The text and the typeface are loaded beforehand, so reading them is not part of the
        // time. The generation runs once, with no warm-up.
        string text = File.ReadAllText(Path.Combine(Folders.Content, "CarModels", "Citizen.car"));
        var face = Assets.Load<Typeface>("Fonts/Oxanium-ExtraBold");
        Bench.Report("cars: generating one, all versions", Bench.Milliseconds(() => CarAssembler.Build("Citizen", text, face, "16C-HV")), "ms");
    }

    /// <summary>Frames with and without the cars take turns, so that a busy machine slows both alike.</summary>
    static double Added(Node[] cars, int shown)
    {
        double Frame(int count)
        {
            // Shows the first cars up to the count and sinks the others: 1 leaves only the
            // player's car, 0 none. This happens before the clock starts.
            for (int i = 0; i < cars.Length; i++) cars[i].LocalPosition = cars[i].LocalPosition.WithY(i < count ? 0 : OutOfSight);
            return Bench.Milliseconds(() => Pictures.DrawFrame());
        }
        // The frame with cars is drawn before the one without in each pair. Sorting the
        // differences puts the median at index 150 of 300.
        var added = Enumerable.Range(0, Frames).Select(_ => Frame(shown) - Frame(0)).Order().ToList();
        return added[Frames / 2];
    }

    static Node Place(int place)
    {
        var level = place == 0 ? CarDetailLevel.Race : place <= 2 ? CarDetailLevel.Middle : CarDetailLevel.Far;
        var car = CarSubject.Park(Assets.Load<Template>("CarModels/" + Field[place]), level);
        // The first stands in the middle at 0. The others alternate between the sides, 6 further
        // on each time: place 1 at x 2 and z 6, place 2 at x -2 and z 12.
        car.LocalPosition = new Vector3(place == 0 ? 0 : place % 2 * 4 - 2, 0, place * 6);
        return car;
    }
}
