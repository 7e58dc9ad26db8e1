/*
 * Calls the subscribers of an event one at a time, each in its own try block. The Raise overloads
 * pack their arguments into one value and hand it to Each with a static lambda that unpacks it, so
 * no closure is made per call. An event without subscribers is null, and raising it does nothing.
 */
namespace Vantor.Engine;

/// <summary>Raises events so that a subscriber's exception is logged and the other subscribers still hear.</summary>
public static class Events
{
    public static void Raise(this Action? subscribers) => Each(subscribers, 0, static (subscriber, _) => subscriber());

    public static void Raise<T>(this Action<T>? subscribers, T value) => Each(subscribers, value, static (subscriber, v) => subscriber(v));

    public static void Raise<T1, T2>(this Action<T1, T2>? subscribers, T1 first, T2 second) =>
        Each(subscribers, (first, second), static (subscriber, v) => subscriber(v.first, v.second));

    public static void Raise<T1, T2, T3>(this Action<T1, T2, T3>? subscribers, T1 first, T2 second, T3 third) =>
        Each(subscribers, (first, second, third), static (subscriber, v) => subscriber(v.first, v.second, v.third));

    static void Each<TDelegate, TValues>(TDelegate? subscribers, TValues values, Action<TDelegate, TValues> call) where TDelegate : Delegate
    {
        // Enumerating a null delegate yields nothing, which is why no overload checks for it.
        foreach (TDelegate subscriber in Delegate.EnumerateInvocationList(subscribers))
        {
            GameLoop.Working?.Invoke(subscriber, false);
            try
            {
                call(subscriber, values);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"{subscriber.Method.DeclaringType?.Name}.{subscriber.Method.Name}");
            }
            // Reached after a logged exception too, so a measurement that began also ends.
            GameLoop.Working?.Invoke(subscriber, true);
        }
    }
}
