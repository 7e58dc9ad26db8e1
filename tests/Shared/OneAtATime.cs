// The engine is one world of static state, so tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Vantor.Tests;
