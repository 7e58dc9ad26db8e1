/*
 * Handles a player's shown car, respect for it, and reports, checking the arguments before
 * anything is written. PublishShowcase stores the car in the caller's own row, GiveRespect copies
 * it from the friend's row into respects, and Report files a complaint under the current day.
 */
namespace Vantor.Server;

/// <summary>Showing a car, admiring one, and telling the host about a player.</summary>
public static class Gestures
{
    public const string Car = "car";
    const int ReportsPerDay = 10;

    public static object PublishShowcase(Call call)
    {
        Args args = call.Args;
        string car = args.Text("p_car_id");
        if (!call.Catalogue.cars.Contains(car)) throw Refusal.InvalidRequest;
        call.Sql.Run($"""
            update players set car = {car}, snapshot = {args.Snapshot("p_snapshot")}, picked = {args.Bool("p_picked")},
              level = {args.Clamped("p_level", 0, 999)}
            where id = {call.Me.id}
            """);
        return true;
    }

    public static string GiveRespect(Call call)
    {
        if (call.Args.Text("p_subject") != Car) throw Refusal.InvalidRequest;
        Player friend = Friendships.NamedFriend(call);
        // The car is the one the friend shows now, not one that the call names. On a conflict no
        // row is added, and the 0 becomes "already".
        int added =
            call.Sql.Run($"insert into respects values ({friend.id}, {call.Me.id}, {friend.car}, {call.Now}) on conflict do nothing");
        return added > 0 ? "given" : "already";
    }

    public static object Report(Call call)
    {
        string target = call.Args.Id("p_target_profile_id"), reason = call.Args.Text("p_reason");
        if (reason is not ("name" or "cheating" or "other")) throw Refusal.InvalidRequest;
        if (target == call.Me.id) throw new Refusal("report_self");
        if (Player.ById(call.Sql, target) == null) throw new Refusal("report_unknown_player");
        // Only a newly stored report uses up one of the day's 10; a repeat adds no row and still
        // answers true.
        if (call.Sql.Run($"insert into reports values ({call.Me.id}, {target}, {call.Today}, {reason}) on conflict do nothing") > 0)
            call.Spend("report", ReportsPerDay);
        return true;
    }
}
