namespace Vantor.Tools;

/// <summary>One word after "./tool".</summary>
public interface ICommand : INamed
{
    /// <summary>Its arguments, for the list of commands.</summary>
    string Usage { get; }

    /// <returns>The program's exit code.</returns>
    int Run(Arguments arguments);
}
