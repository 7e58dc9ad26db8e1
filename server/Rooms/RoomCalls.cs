namespace Vantor.Server;

/// <summary>The calls that open, join and leave rooms. What they change lies in memory, so they only read the database.</summary>
public static class RoomCalls
{
    const int MostProperties = 8, LongestCode = 12;

    public static object Create(Call call) =>
        call.Backend.Rooms.Create(call.Me, call.Args.NamedTexts("properties", MostProperties), call.Now);

    public static object Join(Call call) =>
        call.Backend.Rooms.Join(call.Me, call.Args.Text("code", LongestCode).ToUpperInvariant(), call.Now);

    public static object Reconnect(Call call) =>
        call.Backend.Rooms.Reconnect(call.Me, call.Args.Id("room_id"), call.Args.OptionalText("ticket"), call.Now);

    public static object Mine(Call call) => call.Backend.Rooms.Of(call.Me);

    public static object Leave(Call call)
    {
        call.Backend.Rooms.Leave(call.Me, call.Args.Id("room_id"), call.Args.OptionalText("ticket"));
        return true;
    }
}
