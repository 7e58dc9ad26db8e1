/*
 * Keeps one list of components per hook, plus the routines and the entities waiting to be
 * destroyed. Enlist sorts a component into the lists its type needs; Run first empties the
 * first-frame list and then calls the requested hook. GameLoop resumes the routines between the
 * frame and late-frame hooks, and destroys the doomed at the end of the frame.
 */
using System.Collections.Concurrent;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>Knows which components want which hook, which routines run and what is to be destroyed.</summary>
internal static class Scheduler
{
    /// <summary>
    /// Indexed by the hook's number, which is also its bit in the masks, so the order here must
    /// match the enum.
    /// </summary>
    static readonly HookList[] lists = [new(Hook.PhysicsStep), new(Hook.Frame), new(Hook.LateFrame), new(Hook.FirstFrame)];
    static readonly Dictionary<Type, int> hooksByType = [];
    static readonly List<Routine> routines = [];
    static readonly ConcurrentQueue<Entity> doomed = new();

    public static void Enlist(Component component)
    {
        int wanted = HooksOf(component.GetType()) | (component.HadFirstFrame ? 0 : 1 << (int)Hook.FirstFrame);
        for (int i = 0; i < lists.Length; i++)
            if ((wanted & (1 << i)) != 0) lists[i].Add(component);
    }

    /// <summary>Runs one of the step and frame hooks, after the first-frame hooks that are due.</summary>
    public static void Run(Hook hook)
    {
        // A first-frame hook may enlist more components, which wait for another run; hence the
        // loop until none are left.
        HookList newcomers = lists[(int)Hook.FirstFrame];
        while (newcomers.Count > 0) newcomers.Run();
        lists[(int)hook].Run();
    }

    public static void Broadcast(Hook hook)
    {
        foreach (Component component in Scenes.FindAll<Component>())
            if (component.IsRunning) component.Call(hook);
    }

    public static void Start(Routine routine)
    {
        routines.Add(routine);
        routine.Resume();
    }

    public static void ResumeRoutines()
    {
        // By index, because a resumed routine may start another, which would break an enumerator.
        for (int i = 0; i < routines.Count; i++) routines[i].Resume();
        routines.RemoveAll(static routine => routine.IsDone);
    }

    public static void Doom(Entity entity) => doomed.Enqueue(entity);

    public static void DestroyDoomed()
    {
        while (doomed.TryDequeue(out Entity? entity)) entity.DestroyNow();
    }

    static int HooksOf(Type type)
    {
        if (hooksByType.TryGetValue(type, out int hooks)) return hooks;
        for (Hook hook = Hook.PhysicsStep; hook <= Hook.LateFrame; hook++)
        {
            // The lookup finds the most derived method; if Component itself declares it, the type
            // has no override and is not listed for that hook.
            MethodInfo method = type.GetMethod($"On{hook}", BindingFlags.Instance | BindingFlags.NonPublic, Type.EmptyTypes)!;
            if (method.DeclaringType != typeof(Component)) hooks |= 1 << (int)hook;
        }
        return hooksByType[type] = hooks;
    }

    sealed class HookList(Hook hook)
    {
        readonly List<Component> members = [];
        readonly int bit = 1 << (int)hook;
        bool unsorted;

        public int Count => members.Count;

        public void Add(Component component)
        {
            if ((component.Listed & bit) != 0) return;
            component.Listed |= bit;
            // Only a member that belongs before the last one makes a sort necessary.
            unsorted |= members is [.., var last] && Compare(last, component) > 0;
            members.Add(component);
        }

        // Members that have stopped drop out on the way; those that join meanwhile wait for the next run.
        public void Run()
        {
            if (unsorted) members.Sort(Compare);
            unsorted = false;
            int count = members.Count, kept = 0;
            for (int i = 0; i < count; i++)
            {
                Component component = members[i];
                if (component.IsRunning && hook != Hook.FirstFrame)
                {
                    // Closes gaps in place: if the second of three has stopped, the third moves
                    // from index 2 to 1, and one entry is cut at the end.
                    if (kept++ != i) members[kept - 1] = component;
                    if (component.HadFirstFrame) component.Call(hook);
                    continue;
                }
                // Cleared before the call, so the component can be enlisted again.
                component.Listed &= ~bit;
                if (!component.IsRunning) continue;
                component.HadFirstFrame = true;
                component.Call(hook);
            }
            members.RemoveRange(kept, count - kept);
        }

        /// <summary>
        /// The id breaks ties, since List.Sort does not keep equal members in order.
        /// </summary>
        static int Compare(Component a, Component b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Id.CompareTo(b.Id);
    }
}
