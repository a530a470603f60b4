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
        CREATE TABLE IF NOT EXISTS cards (player INTEGER PRIMARY KEY, start INTEGER NOT NULL, days INTEGER NOT NULL, paid INTEGER NOT NULL, put_off INTEGER NOT NULL);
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
        CREATE INDEX IF NOT EXISTS comments_by_likes ON comments (topic, thread, deleted, likes DESC, time DESC);
        CREATE INDEX IF NOT EXISTS comments_of_thread ON comments (thread, time);
        CREATE INDEX IF NOT EXISTS comments_below ON comments (reply_to);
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

    /// <summary>How old the copy may become while the server runs on.</summary>
    private static readonly TimeSpan CopyIsGoodFor = TimeSpan.FromHours(1);

    private readonly SqliteConnection connection;
    private readonly string file;
    private readonly Action<string> log;
    private readonly Dictionary<string, SqliteCommand> commands = [];
    private Task copied = Task.CompletedTask;
    private long copyTime = Environment.TickCount64;

    /// <summary>Something has changed since the latest copy.</summary>
    private volatile bool isCopyDue;

    private Database(SqliteConnection connection, string file, Action<string> log) => (this.connection, this.file, this.log) = (connection, file, log);

    /// <summary>The running transaction has changed something.</summary>
    public bool HasChanges { get; private set; }

    /// <summary>The file's content can't be what was written.</summary>
    public static bool IsDamage(Exception fault) => fault is SqliteException { SqliteErrorCode: Corrupt or NoDatabase };

    /// <summary>A damaged file is moved aside, and its copy steps in. Without a copy the server begins anew with the tables that can still be read.</summary>
    /// <param name="onDamage">Hears whether the copy was good.</param>
    public static Database Open(string file, Action<string> log, Action<bool>? onDamage = null)
    {
        try
        {
            // SQLite would begin anew without a word.
            return IsThere(file) || !IsThere(CopyOf(file)) ? TryOpen(file, log) : throw new SqliteException("It is gone.", NoDatabase);
        }
        catch (Exception fault) when (IsDamage(fault))
        {
            var aside = $"{file}.damaged-{DateTime.UtcNow:yyyyMMddHHmmss}";
            Move(file, aside);
            log($"The game server's database is damaged ({fault.Message}). {(File.Exists(aside) ? $"It is kept as {aside}." : "")}");
            var database = TryOpenCopy(file, log);
            onDamage?.Invoke(database is not null);
            if (database is not null)
                return database;
            database = TryOpen(file, log);
            database.TakeOver([aside, CopyOf(file)]);
            foreach (var player in database.UnreadablePlayers())
                database.Run("DELETE FROM players WHERE id = $1", player);
            return database;
        }
    }

    private static string CopyOf(string file) => file + ".copy";

    private static bool IsThere(string file) => new FileInfo(file) is { Exists: true, Length: > 0 };

    private static void Move(string file, string aside)
    {
        foreach (var part in (string[])["", "-wal", "-shm"])
            if (File.Exists(file + part))
                File.Move(file + part, aside + part, overwrite: true);
    }

    private static Database? TryOpenCopy(string file, Action<string> log)
    {
        if (!IsThere(CopyOf(file)))
            return null;
        try
        {
            File.Copy(CopyOf(file), file);
            var database = TryOpen(file, log);
            log("Its copy has stepped in.");
            return database;
        }
        catch (Exception fault) when (IsDamage(fault))
        {
            log($"So is its copy ({fault.Message}).");
            foreach (var part in (string[])["", "-wal", "-shm"])
                File.Delete(file + part);
            return null;
        }
    }

    private static Database TryOpen(string file, Action<string> log)
    {
        // Beside a log, the last run ended without warning: what it changed last isn't in the copy.
        var needsCopy = File.Exists(file + "-wal") || (IsThere(file) && !IsThere(CopyOf(file)));
        var database = new Database(Connect(file), file, log);
        try
        {
            // Full: a power cut must not rob the last spend.
            database.Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;");
            // A file that can't be written shows it now, not at the first purchase.
            database.Begin();
            database.Run(Schema);
            database.Commit();
            // A millisecond for each megabyte. What is damaged further in would else fail call after call.
            var checks = (database.Find<string>("PRAGMA quick_check(1)"), database.Find<string>("PRAGMA integrity_check(players)"));
            if (checks is not ("ok", "ok") || database.UnreadablePlayers().Count > 0)
                throw new SqliteException("Some of its pages are no longer what they were.", Corrupt);
            database.Run("PRAGMA wal_checkpoint(TRUNCATE)");
            if (needsCopy)
                database.KeepCopy();
            return database;
        }
        catch
        {
            database.connection.Dispose();
            throw;
        }
    }

    private static SqliteConnection Connect(string file)
    {
        // SQLite would let everybody read a file that it makes, and gives the files beside it the same rights.
        if (!File.Exists(file))
            try
            {
                PrivateFile.Open(file, FileMode.CreateNew).Dispose();
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                // SQLite will say by itself what is wrong.
            }
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 10 }.ToString());
        try
        {
            connection.Open();
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    /// <summary>The file's structure says nothing about what is in the middle of a page.</summary>
    private List<long> UnreadablePlayers() =>
        List(static row => TryDecode<SimplePlayerModel>(row.GetFieldValue<byte[]>(1)) is null ? row.GetInt64(0) : 0, "SELECT id, account FROM players")
            .FindAll(static player => player != 0);

    /// <param name="sources">The first one in which a table can be read counts.</param>
    private void TakeOver(string[] sources)
    {
        foreach (var table in List(static row => row.GetString(0), "SELECT name FROM main.sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%'"))
            if (!Array.Exists(sources, source => TakeOver(table, source)))
                log($"The table {table} begins anew.");
    }

    private bool TakeOver(string table, string source)
    {
        if (!File.Exists(source))
            return false;
        try
        {
            Run("ATTACH $1 AS damaged", source);
            try
            {
                Run($"INSERT INTO main.{table} SELECT * FROM damaged.{table}");
                return true;
            }
            finally
            {
                Run("DETACH damaged");
            }
        }
        catch (SqliteException fault)
        {
            log($"{Path.GetFileName(source)} has no table {table} any more: {fault.Message}");
            return false;
        }
    }

    /// <summary>Renews the copy that steps in when the file is damaged, on a worker: no call waits for it.</summary>
    public void KeepCopy()
    {
        isCopyDue = true;
        copyTime = Environment.TickCount64;
        copied = copied.ContinueWith(_ => Copy(), TaskScheduler.Default);
    }

    private void Copy()
    {
        if (!isCopyDue)
            return;
        isCopyDue = false;
        try
        {
            var next = CopyOf(file) + ".next";
            File.Delete(next);
            // SQLite takes an empty file for none.
            PrivateFile.Open(next, FileMode.CreateNew).Dispose();
            using (var source = Connect(file))
            using (var command = source.CreateCommand())
            {
                // What goes into the copy must not be lost with the log beside the file, either.
                command.CommandText = "PRAGMA wal_checkpoint(PASSIVE)";
                command.ExecuteNonQuery();
                // Reads and writes each row anew: no damage gets into the copy.
                command.CommandText = "VACUUM INTO $next";
                command.Parameters.AddWithValue("$next", next);
                command.ExecuteNonQuery();
            }
            using (var written = File.OpenHandle(next, FileMode.Open, FileAccess.ReadWrite))
                RandomAccess.FlushToDisk(written);
            File.Move(next, CopyOf(file), overwrite: true);
        }
        catch (Exception fault) when (fault is SqliteException or IOException or UnauthorizedAccessException)
        {
            log($"The copy of the game server's database was not renewed: {fault.Message}");
        }
    }

    /// <summary>Takes the write lock at once: a second program may use the same file.</summary>
    public void Begin()
    {
        Run("BEGIN IMMEDIATE");
        HasChanges = false;
    }

    public void Commit()
    {
        Run("COMMIT");
        if (!HasChanges)
            return;
        isCopyDue = true;
        if (Environment.TickCount64 - copyTime > CopyIsGoodFor.TotalMilliseconds)
            KeepCopy();
    }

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

    /// <summary>Afterwards the file alone has everything, and so has its copy.</summary>
    public void Dispose()
    {
        if (isCopyDue)
            KeepCopy();
        copied.GetAwaiter().GetResult();
        foreach (var command in commands.Values)
            command.Dispose();
        connection.Dispose();
    }

    public static byte[] Encode<T>(T record) => MessagePackSerializer.Serialize(record, MessagePackInitialize.Options);

    public static T Decode<T>(byte[] record) => MessagePackSerializer.Deserialize<T>(record, MessagePackInitialize.Options);

    /// <summary>Null for nothing and for bytes that are no such record.</summary>
    public static T? TryDecode<T>(byte[]? record) where T : class
    {
        try
        {
            return record is null ? null : Decode<T?>(record);
        }
        catch (MessagePackSerializationException)
        {
            return null;
        }
    }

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
