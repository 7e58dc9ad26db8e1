/*
 * Starts the server from the command line, or runs one command on its data and ends. Main checks
 * words and options and turns expected failures into a message and exit code 2; Run loads the
 * catalogue, opens the Backend and chooses the path. With --private it serves one game until
 * standard input ends, without words it serves until the host stops, and with words it calls a
 * HostCommands method. Both serving paths prepare the backend, then create the ServerHost, and
 * print the address last, because the port is read from the host.
 */
using System.Data.Common;
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Connections;
using Microsoft.Extensions.Configuration;

namespace Vantor.Server;

static class Program
{
    /// <summary>
    /// Usage repeats this number as text, so change both together.
    /// </summary>
    const int UsualPort = 7440;

    const string Usage = """
        ./serve [--host NAME] [--port 7440] [--data FOLDER]   hosts a server; without a name, for this computer only
        ./serve reports | ban HANDLE | grant HANDLE recorder|BADGE | backup FILE
        """;

    /// <summary>
    /// The keys that take a value. --private is a bare flag and is taken out before parsing, so it
    /// does not belong here.
    /// </summary>
    static readonly string[] Options = ["host", "port", "data", "catalogue"];

    static int Main(string[] args)
    {
        try
        {
            // The command is what stands before the first option: "ban anna --data d" gives the
            // words ban and anna, and parsing goes on from --data.
            string[] words = [.. args.TakeWhile(word => !word.StartsWith("--"))];
            if (args.Contains("--help")) throw new CommandException(Usage);
            // The parser takes the argument after a key as its value, so --private left in would
            // swallow the next option.
            IConfiguration options =
                new ConfigurationBuilder().AddCommandLine([.. args[words.Length..].Where(word => word != "--private")]).Build();
            // The parser silently drops a last key without a value. Without this check "--data d
            // --port" would start on the usual port.
            if (args.LastOrDefault() is { } last && last.StartsWith("--") && last != "--private" && !last.Contains('='))
                throw new CommandException($"{last} expects a value.\n{Usage}");
            if (options.GetChildren().FirstOrDefault(option => !Options.Contains(option.Key)) is { } unknown)
                throw new CommandException($"There is no --{unknown.Key}.\n{Usage}");
            if (words is ["bench"]) ServerBench.Run(Environment.GetEnvironmentVariable("VANTOR_TEST_POSTGRES"));
            else Run(words, options, args.Contains("--private"));
            return 0;
        }
        catch (Exception exception) when (exception is CommandException or IOException or InvalidDataException or DbException
            or CryptographicException or UnauthorizedAccessException or ArgumentException)
        {
            // A port that is taken arrives as an IOException wrapped around the cause, whose own
            // message would not mention --port.
            Console.Error.WriteLine(exception is IOException { InnerException: AddressInUseException }
                ? "The port is in use, perhaps by another ./serve. End that one, or choose another port with --port."
                : exception.Message);
            return 2;
        }
    }

    static void Run(string[] words, IConfiguration options, bool isPrivate)
    {
        // Without Create, a missing folder gives an empty path, and the data would land beneath
        // the current directory.
        string userData = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create);
        var catalogue = WireJson.Read<Catalogue>(File.ReadAllText(options["catalogue"] ?? throw new CommandException(Usage)))!;
        using var backend = new Backend(options["data"] ?? Path.Combine(userData, "Vantor-Server"), catalogue, TimeProvider.System)
        {
            IsPrivate = isPrivate,
        };

        if (isPrivate) ServeOneGame(backend);
        else if (words.Length == 0)
            ServeFriends(backend, options["host"] ?? "127.0.0.1", PortOf(options["port"]));
        else
        {
            // Only chooses the command. A wrong one throws here, before anything is printed or
            // done.
            Func<string> command = words switch
            {
                ["reports"] => () => HostCommands.Reports(backend),
                ["ban", var handle] => () => HostCommands.Ban(backend, handle),
                ["grant", var handle, var what] => () => HostCommands.Grant(backend, handle, what),
                ["backup", var file] => () => HostCommands.Backup(backend, file),
                _ => throw new CommandException(Usage),
            };
            // Goes to standard error, so that standard output holds the command's answer alone.
            Console.Error.WriteLine(HostCommands.Describe(backend));
            Console.WriteLine(command());
        }
    }

    /// <summary>
    /// The range comes from ushort: 70000 and -1 do not parse. With 0 the system picks a free port.
    /// </summary>
    static int PortOf(string? text) => text == null ? UsualPort
        : ushort.TryParse(text, out ushort port) ? port : throw new CommandException("--port expects a number from 0 to 65535.");

    /// <summary>Tells the game its address through the pipe, and ends when the game does.</summary>
    static void ServeOneGame(Backend backend)
    {
        string key = Digest.NewSecret();
        backend.Prepare();
        using var host = new ServerHost(backend, key, IPAddress.Loopback, 0);
        Console.WriteLine(new ServerAddress($"http://127.0.0.1:{host.Port}", key).Text);
        // Ctrl+C and a closed terminal reach it too, but the game still has something to send.
        using var terminalEnd = PosixSignalRegistration.Create(PosixSignal.SIGHUP, signal => signal.Cancel = true);
        // Blocks until the game closes its end. What it writes here is dropped; only the end
        // counts.
        Console.In.ReadToEnd();
    }

    static void ServeFriends(Backend backend, string name, int port)
    {
        // Must come before UriBuilder, whose UriFormatException Main does not catch.
        if (Uri.CheckHostName(name) == UriHostNameType.Unknown)
            throw new CommandException("--host expects the name or address that friends reach.");
        backend.Prepare();
        IPAddress address = new UriBuilder("https", name).Uri.IsLoopback ? IPAddress.Loopback
            : Socket.OSSupportsIPv6 ? IPAddress.IPv6Any : IPAddress.Any;
        // A certificate from the settings goes out without a pin. The server's own, kept in the
        // data folder, has its pin put into the address.
        bool trusted = backend.Settings.Certificate.Length > 0;
        var certificate = ServerIdentity.Load(trusted ? backend.Settings.Certificate : ServerIdentity.OwnCertificateFile(backend.Folder));
        string key = ServerIdentity.Key(backend.Folder);

        using var host = new ServerHost(backend, key, address, port, certificate);
        // Asks the host for the port, since the given one may be 0.
        string origin = new UriBuilder("https", name, host.Port).Uri.GetLeftPart(UriPartial.Authority);
        if (HostCommands.DescribeLeftBehind(backend) is { } warning) Console.Error.WriteLine(warning);
        Console.Error.WriteLine($"Serving from {backend.Folder} until Ctrl+C. " + (address.Equals(IPAddress.Loopback)
            ? "Only this computer can join; for friends, give --host the name or address by which they reach it:"
            : "Whoever has this address can join, with ./play --server 'ADDRESS':"));
        Console.WriteLine(new ServerAddress(origin, key, trusted ? "" : ServerAddress.PinOf(certificate[0])).Text);
        if (!address.Equals(IPAddress.Loopback) && !trusted)
            Console.Error.WriteLine($"Not every router leads back home: if your own game stays offline, start it with localhost in place of {name}.");
        host.Stopping.WaitHandle.WaitOne();
    }
}
