/*
 * Drives every matching row of the job table to its results, once for each manner, and prints a
 * line for each run. One booted visit serves them all, so each run is left before the next starts,
 * and its outcome is read before that. The exit code is 0 however the jobs end; a job that fails
 * to start throws and stops the command.
 */
using Vantor.Story;

namespace Vantor.Tools;

public sealed class JobsCommand : ICommand
{
    public string Name => "jobs";
    public string Purpose => "Drives the jobs, and tells what each manner of driving does to the load.";
    public string Usage => "[--only PART_OF_AN_ID] [--manner Wild | --device keys] [--weather Rain] [--readout]";

    public int Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        var visit = new JobVisit(arguments) { Device = JobSubject.DeviceOf(arguments) };
        // A device's driver ignores the manner, so one pass is enough; without either option all
        // four manners are driven.
        Manner[] manners = arguments.Has("manner") || visit.Device != null ? [arguments.Get("manner", Manner.Steady)] : Enum.GetValues<Manner>();
        foreach (JobCourse row in JobCourseTable.Instance.courses.Where(row => row.CourseId.Contains(arguments.Get("only", ""))))
        {
            // A car delivery is driven once, steadily, even if --manner names another.
            foreach (Manner manner in row.Kind == JobCourseKind.CarDelivery ? [Manner.Steady] : manners)
            {
                visit.Manner = manner;
                visit.Start(row.CourseId, offer => offer.weather = (int)arguments.Get("weather", WeatherOverride.Clear)).DriveToTheEnd();
                Console.WriteLine($"{row.CourseId,-26}{visit.Device?.ToString() ?? $"{manner}",-9}{Outcome(visit)}");
                if (arguments.Has("readout")) Console.WriteLine(JobVisit.Director.Describe());
                visit.Leave();
            }
        }
        return 0;
    }

    static string Outcome(JobVisit visit)
    {
        PartsRunDirector job = JobVisit.Director;
        // Without a result there are no cargo figures to print, only the outcome and the metres.
        if (!job.HasResult) return $"{StoryRaceContext.LastOutcome}, {CarDeliveryEnds.Instance.LegMetres:F0} m";
        PartsRunResult result = job.LastResult;
        var health = Enumerable.Range(0, job.Cargo.BarCount).Select(i => $"{job.Cargo.BarState(i).Health * 100f,3:F0}");
        string clock = job.ClockSeconds > 0f ? " of " + PartsRunResult.Clock(job.ClockSeconds) : "";
        return $"{result.Count}  health {string.Join(" ", health)}  {result.Impacts,2} impacts  {visit.Touches,2} touches  "
            + $"warned {visit.WarnedSeconds / result.ReturnSeconds,4:0%}  "
            + $"{job.LegLength - job.RemainingMetres:F0} m in "
            + $"{PartsRunResult.Clock(result.ReturnSeconds)}{clock}  {result.LossReason}";
    }
}
