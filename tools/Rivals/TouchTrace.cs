namespace Vantor.Tools;

/// <summary>Every car's way in the seconds before each hard touch on the player, in numbers.</summary>
static class TouchTrace
{
    const float HardTouch = 3f, Before = 2.4f, After = 0.2f, Interval = 0.2f;

    public static void Print(IReadOnlyList<Conduct> cars)
    {
        int step = (int)MathF.Round(Interval / Time.Step), before = (int)(Before / Time.Step), after = (int)(After / Time.Step);
        foreach (Conduct rival in cars.Skip(1))
        {
            foreach (var (touch, blow) in rival.Touches.Where(touch => touch.Blow > HardTouch))
            {
                Console.WriteLine($"[Trace] {rival.Entrant.Car.Node.Name} at {blow:0.0} m/s, {cars[0].Samples[touch - 1].Progress:0} m."
                    + "  For each car: lead, km/h, metres right -> aim, slip, * nitro");
                for (int i = Math.Max(touch - before, 0); i < Math.Min(touch + after, cars[0].Samples.Count); i += step)
                    Console.WriteLine($"{(i - touch) * Time.Step,5:0.0}  {string.Join("  |", cars.Select(car => Describe(car.Samples[i])))}");
            }
        }
    }

    static string Describe(in Conduct.Sample at) =>
        $"{at.Lead,6:0.0} {at.Kmh,4:0} {at.Lateral,5:0.00} ->{at.Aim,5:0.00} {at.Slip,4:0}{(at.Nitro ? '*' : ' ')}";
}
