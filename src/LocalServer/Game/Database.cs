using MessagePack;
using Microsoft.Data.Sqlite;
using Server.Models;

namespace Fablet.LocalServer;

/// <summary>All that the server remembers, in one file. One thread at a time.</summary>
internal sealed class Database : IDisposable
{
    /// <summary>Records stay encoded as they travel; columns are only for what is searched. Times are Unix milliseconds.</summary>
    private const string Schema = """
        CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY AUTOINCREMENT, account BLOB NOT NULL, document BLOB, id_token TEXT NOT NULL UNIQUE,
            invitation TEXT NOT NULL UNIQUE, last_login INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS identities (type INTEGER, login_id TEXT, player INTEGER NOT NULL, PRIMARY KEY (type, login_id)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, player INTEGER NOT NULL, device TEXT NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS stories (player INTEGER, code TEXT, detail BLOB NOT NULL, device TEXT NOT NULL, PRIMARY KEY (player, code));
        CREATE TABLE IF NOT EXISTS grants (player INTEGER, key TEXT, PRIMARY KEY (player, key)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS answers (request TEXT PRIMARY KEY, player INTEGER NOT NULL, kind TEXT NOT NULL, reply BLOB NOT NULL, time INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS views (code TEXT, day INTEGER, count INTEGER NOT NULL, PRIMARY KEY (code, day)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS mails (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, state INTEGER NOT NULL, record BLOB NOT NULL);
        CREATE INDEX IF NOT EXISTS mails_of_player ON mails (player);
        CREATE TABLE IF NOT EXISTS invitees (player INTEGER PRIMARY KEY, inviter INTEGER NOT NULL, record BLOB NOT NULL);
        CREATE INDEX IF NOT EXISTS invitees_of_player ON invitees (inviter);
        CREATE TABLE IF NOT EXISTS comments (id INTEGER PRIMARY KEY AUTOINCREMENT, topic TEXT NOT NULL, player INTEGER NOT NULL, thread INTEGER NOT NULL, reply_to INTEGER NOT NULL,
            time INTEGER NOT NULL, likes INTEGER NOT NULL DEFAULT 0, dislikes INTEGER NOT NULL DEFAULT 0, replies INTEGER NOT NULL DEFAULT 0,
            seen INTEGER NOT NULL DEFAULT 0, deleted INTEGER NOT NULL DEFAULT 0, record BLOB NOT NULL);
        CREATE INDEX IF NOT EXISTS comments_of_topic ON comments (topic, thread, time);
        CREATE INDEX IF NOT EXISTS comments_of_thread ON comments (thread, time);
        CREATE INDEX IF NOT EXISTS comments_of_player ON comments (player, time);
        CREATE TABLE IF NOT EXISTS reactions (player INTEGER, target TEXT, reaction INTEGER NOT NULL, PRIMARY KEY (player, target));
        CREATE INDEX IF NOT EXISTS reactions_to ON reactions (target, reaction);
        CREATE TABLE IF NOT EXISTS orders (token TEXT PRIMARY KEY, id TEXT NOT NULL, player INTEGER NOT NULL, time INTEGER NOT NULL);
        CREATE INDEX IF NOT EXISTS orders_by_id ON orders (id);
        CREATE TABLE IF NOT EXISTS tickets (token TEXT PRIMARY KEY, files INTEGER NOT NULL, time INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS feedback (id INTEGER PRIMARY KEY AUTOINCREMENT, record BLOB NOT NULL);
        CREATE TABLE IF NOT EXISTS codes (player INTEGER PRIMARY KEY, address TEXT NOT NULL, code TEXT NOT NULL, time INTEGER NOT NULL);
        CREATE TABLE IF NOT EXISTS instructions (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, record BLOB NOT NULL);
        """;

    private const int Corrupt = 11, NoDatabase = 26;

    private readonly SqliteConnection connection;
    private readonly Dictionary<string, SqliteCommand> commands = [];

    private Database(SqliteConnection connection) => this.connection = connection;

    /// <summary>The running transaction has changed something.</summary>
    public bool HasChanges { get; private set; }

    /// <summary>A damaged file is moved aside, and the server begins anew with the tables that can still be read.</summary>
    public static Database Open(string file, Action<string> log)
    {
        try
        {
            return TryOpen(file);
        }
        catch (SqliteException fault) when (fault.SqliteErrorCode is Corrupt or NoDatabase)
        {
            var aside = $"{file}.damaged-{DateTime.UtcNow:yyyyMMddHHmmss}";
            log($"The game server's database is damaged ({fault.Message}). It is kept as {aside}.");
            foreach (var part in new[] { "", "-wal", "-shm" })
                if (File.Exists(file + part))
                    File.Move(file + part, aside + part);
            var database = TryOpen(file);
            database.TakeOver(aside, log);
            return database;
        }
    }

    private static Database TryOpen(string file)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 10 }.ToString());
        var database = new Database(connection);
        try
        {
            connection.Open();
            // Full: a power cut must not rob the last spend.
            database.Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;");
            database.Run(Schema);
            // A millisecond for each megabyte. What is damaged further in would else fail call after call.
            return database.Find<string>("PRAGMA quick_check(1)") is "ok" ? database : throw new SqliteException("Some of its pages are no longer what they were.", Corrupt);
        }
        catch
        {
            database.Dispose();
            throw;
        }
    }

    private void TakeOver(string damaged, Action<string> log)
    {
        try
        {
            Run("ATTACH $1 AS damaged", damaged);
        }
        catch (SqliteException)
        {
            // Not even its first page can be read.
            return;
        }
        foreach (var table in List(static row => row.GetString(0), "SELECT name FROM main.sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%'"))
            try
            {
                Run($"INSERT INTO main.{table} SELECT * FROM damaged.{table}");
            }
            catch (SqliteException fault)
            {
                log($"The table {table} begins anew: {fault.Message}");
            }
        Run("DETACH damaged");
    }

    /// <summary>Takes the write lock at once: a second program may use the same file.</summary>
    public void Begin()
    {
        Run("BEGIN IMMEDIATE");
        HasChanges = false;
    }

    public void Commit() => Run("COMMIT");

    public void RollBack()
    {
        try
        {
            Run("ROLLBACK");
        }
        catch (SqliteException)
        {
            // Some faults, such as a full disk, have ended the transaction already.
        }
    }

    /// <param name="sql">Names its values $1, $2 and so on.</param>
    /// <returns>The number of rows changed.</returns>
    public int Run(string sql, params ReadOnlySpan<object?> values)
    {
        var rows = Prepare(sql, values).ExecuteNonQuery();
        HasChanges |= rows > 0;
        return rows;
    }

    /// <summary>The first column of the first row; the type's default when there is none.</summary>
    public T? Find<T>(string sql, params ReadOnlySpan<object?> values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        return reader.Read() && !reader.IsDBNull(0) ? reader.GetFieldValue<T>(0) : default;
    }

    public List<T> List<T>(Func<SqliteDataReader, T> read, string sql, params ReadOnlySpan<object?> values)
    {
        using var reader = Prepare(sql, values).ExecuteReader();
        var rows = new List<T>();
        while (reader.Read())
            rows.Add(read(reader));
        return rows;
    }

    public void Dispose()
    {
        foreach (var command in commands.Values)
            command.Dispose();
        connection.Dispose();
    }

    public static byte[] Encode<T>(T record) => MessagePackSerializer.Serialize(record, MessagePackInitialize.Options);

    public static T Decode<T>(byte[] record) => MessagePackSerializer.Deserialize<T>(record, MessagePackInitialize.Options);

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object?> values)
    {
        if (!commands.TryGetValue(sql, out var command))
        {
            commands.Add(sql, command = connection.CreateCommand());
            command.CommandText = sql;
            for (var i = 1; i <= values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }
        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i] ?? DBNull.Value;
        return command;
    }
}
