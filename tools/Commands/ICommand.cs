namespace Vantor.Tools;

/// <summary>One word after "./tool".</summary>
public interface ICommand : INamed
{
    /// <summary>What it does, for the list of commands.</summary>
    string Purpose { get; }

    /// <summary>Its arguments.</summary>
    string Usage { get; }

    /// <returns>The program's exit code.</returns>
    int Run(Arguments arguments);
}
