using System.Data;
using System.Data.Common;
using Dapper;

namespace Vantor.Server;

/// <summary>
/// Runs statements written as interpolated texts. Every hole becomes a parameter, never SQL;
/// only a hole that is itself such a statement is set into the text.
/// </summary>
public sealed class Sql(DbConnection connection, DbTransaction? transaction)
{
    /// <summary>Returns how many rows it changed.</summary>
    public int Run(FormattableString statement) => connection.Execute(Command(statement));

    /// <summary>Sends them together, which spares a busy database most of the waiting.</summary>
    public void RunAll(IEnumerable<FormattableString> statements) => Run(statements.Aggregate((all, next) => $"{all};\n{next}"));

    public void RunScript(string script) => connection.Execute(script, transaction: transaction, commandType: CommandType.Text);

    /// <summary>The first row, or the default.</summary>
    public T? One<T>(FormattableString query) => connection.QueryFirstOrDefault<T>(Command(query));

    /// <summary>The one row that there must be.</summary>
    public T Only<T>(FormattableString query) => connection.QuerySingle<T>(Command(query));

    public T[] All<T>(FormattableString query) => [.. connection.Query<T>(Command(query))];

    public int Count(FormattableString from) => One<int>($"select count(*) from {from}");

    public bool Any(FormattableString from) => One<int>($"select 1 from {from} limit 1") == 1;

    CommandDefinition Command(FormattableString statement)
    {
        var parameters = new DynamicParameters();
        int count = 0;

        string Expand(FormattableString text) => string.Format(text.Format, Array.ConvertAll(text.GetArguments(), object (hole) =>
        {
            if (hole is FormattableString inner) return Expand(inner);
            string name = $"p{count++}";
            parameters.Add(name, hole is bool truth ? (truth ? 1 : 0) : hole, hole == null ? DbType.String : null);
            return "@" + name;
        }));

        return new CommandDefinition(Expand(statement), parameters, transaction, commandType: CommandType.Text);
    }
}
