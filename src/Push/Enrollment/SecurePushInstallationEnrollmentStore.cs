/*
 * Stores one enrollment record in a vault through compare-and-swap, so that no lock is held
 * between a read and a write. Loading, saving and handing out the outbox protector all read the
 * vault text afresh, decode and validate it, and convert an accepted version 2 record on the way.
 * A save then checks the revision and the allowed transition, carries the existing keys over, and
 * replaces exactly the text it has read. Secret bytes live in short-lived records and buffers that
 * are wiped after use, and content that can't be decoded or validated ends in one and the same
 * error code.
 */
using System.Security.Cryptography;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// Saving is optimistic: load, build a snapshot with the revision one higher, and save it with the
/// loaded revision as the expected one. After false, load again and rebuild from what is stored
/// now, since the old revision can't win any more.
/// </summary>
public interface IPushInstallationEnrollmentStore
{
    /// <summary>Null: nothing is stored.</summary>
    Task<PushInstallationEnrollmentSnapshot?> LoadAsync(string storageKey, CancellationToken cancellationToken);

    /// <param name="expectedRevision">0: nothing should be stored. The snapshot's is one more.</param>
    /// <returns>False: somebody else was faster.</returns>
    Task<bool> TrySaveAsync(
        string storageKey, PushInstallationEnrollmentSnapshot snapshot, long expectedRevision, CancellationToken cancellationToken);
}

/// <summary>
/// Keeps the enrollment and the keys of the outbox as one record in the vault. The keys are drawn once and stay the same in all later
/// versions of the record. Holds nothing itself: of two writers at once, one wins and the other is told.
/// </summary>
public sealed class SecurePushInstallationEnrollmentStore : IPushInstallationEnrollmentStore
{
    internal const int RecordVersion = 3;
    /// <summary>
    /// Bounds both retry loops, the one that converts a record and the one that creates it; when
    /// the turns are used up, the caller gets the conflict error.
    /// </summary>
    internal const int MaximumConflicts = 32;
    internal const int MaximumRecordBytes = 65_536;
    internal const string FreshProtectorKeyId = "installation-v1";

    private const int KeyBytes = AesCbcHmacPushOutboxProtector.KeyBytes;
    /// <summary>
    /// Base64 length of the largest record, rounded up to whole groups of three bytes: (65,536 + 2)
    /// / 3 = 21,846 groups, times 4 = 87,384 characters.
    /// </summary>
    private const int MaximumRecordCharacters = (MaximumRecordBytes + 2) / 3 * 4;

    private readonly IPushSecureVault vault;
    private readonly string serverBaseUrl;
    private readonly string appId;
    private readonly bool acceptLegacyVersion2;
    private readonly string? legacyProtectorKeyId;

    /// <param name="acceptLegacyVersion2">Converts the record of earlier builds when it is met.</param>
    /// <param name="legacyProtectorKeyId">Under which those sealed their outbox.</param>
    public SecurePushInstallationEnrollmentStore(
        IPushSecureVault vault, PushServerClientOptions options, string appId, bool acceptLegacyVersion2 = false,
        string? legacyProtectorKeyId = null)
    {
        ArgumentNullException.ThrowIfNull(vault);
        ArgumentNullException.ThrowIfNull(options);
        PushInstallationEnrollment.ValidateIdentifier(appId);
        // A version 2 record carries no protector key ID, so conversion needs one from the caller.
        // Without conversion the ID would have no use, and passing it is refused.
        if (acceptLegacyVersion2)
            ValidateProtectorKeyId(legacyProtectorKeyId);
        else if (legacyProtectorKeyId is not null)
            throw new ArgumentException("A legacy key ID requires explicit legacy conversion.", nameof(legacyProtectorKeyId));
        this.vault = vault;
        this.appId = appId;
        this.acceptLegacyVersion2 = acceptLegacyVersion2;
        this.legacyProtectorKeyId = legacyProtectorKeyId;
        // The normalized form goes into the storage key, the record and the snapshot check alike,
        // so snapshots have to carry this very text.
        serverBaseUrl = options.BaseUri.AbsoluteUri;
        StorageKey = StorageKeyOf(serverBaseUrl, appId);
    }

    /// <summary>Stands for one server and one app: the enrollment has to bring the same.</summary>
    public string StorageKey { get; }

    /// <summary>
    /// The line break keeps the two parts apart: without it, moving characters from the end of the
    /// URL to the start of the app ID would give the same hash.
    /// </summary>
    internal static string StorageKeyOf(string serverBaseUrl, string appId) =>
        "bcn.enrollment." + Convert.ToHexStringLower(SHA256.HashData(PushHttpValidation.StrictUtf8.GetBytes(serverBaseUrl + "\n" + appId)));

    public async Task<PushInstallationEnrollmentSnapshot?> LoadAsync(string storageKey, CancellationToken cancellationToken = default)
    {
        ValidateStorageKey(storageKey);
        using var record = await ReadRecordAsync(cancellationToken).ConfigureAwait(false);
        return record?.Snapshot;
    }

    public async Task<bool> TrySaveAsync(
        string storageKey, PushInstallationEnrollmentSnapshot snapshot, long expectedRevision, CancellationToken cancellationToken = default)
    {
        ValidateStorageKey(storageKey);
        ArgumentNullException.ThrowIfNull(snapshot);
        // The upper bound comes first because adding one to long.MaxValue would overflow. With 4
        // expected the snapshot must carry 5; a first save expects 0 and carries 1.
        if (expectedRevision is < 0 or long.MaxValue || snapshot.Revision != expectedRevision + 1)
            throw InvalidState();
        ValidateSnapshot(snapshot);
        using var current = await ReadRecordAsync(cancellationToken).ConfigureAwait(false);
        // An absent record counts as revision 0. A mismatch is an ordinary lost race and gives
        // false, whereas a forbidden transition below throws.
        if ((current?.Snapshot.Revision ?? 0) != expectedRevision)
            return false;
        if (current is not null)
            RequireSuccessor(current.Snapshot, snapshot);
        // An existing record passes its keys on, so what was sealed with them can still be opened;
        // only a first save draws new ones.
        using var next = current?.WithSnapshot(snapshot) ?? NewRecord(snapshot);
        // The revision check alone leaves a gap between read and write. Comparing with the exact
        // text read closes it: any change in between makes the exchange give false.
        return await CompareExchangeAsync(current?.Raw, Encode(next), cancellationToken).ConfigureAwait(false);
    }

    /// <summary>What is deleted stays deleted, as it was; and no client sequence is handed out twice.</summary>
    private static void RequireSuccessor(PushInstallationEnrollmentSnapshot current, PushInstallationEnrollmentSnapshot next)
    {
        // A live enrollment at sequence 7 may become deleted at 7, but not at 8 or with another
        // credential. A deleted one can't come back to life, though its revision and its retired
        // list may still change.
        if ((current.IsDeleted || next.IsDeleted) && (!next.IsDeleted || !SameCurrentIdentity(current, next)))
            throw InvalidState();
        // The sequence may start over only when the credential or the installation ID changes; for
        // the same pair it may stay equal or grow.
        if (current.Credential == next.Credential && current.InstallationId == next.InstallationId
            && next.ClientSequence < current.ClientSequence)
            throw InvalidState();
    }

    private static bool SameCurrentIdentity(PushInstallationEnrollmentSnapshot first, PushInstallationEnrollmentSnapshot second) =>
        first.Credential == second.Credential && first.ProjectId == second.ProjectId && first.InstallationId == second.InstallationId
        && first.ClientSequence == second.ClientSequence;

    /// <summary>Seals the outbox with the record's keys, which are made here when nothing is stored yet.</summary>
    public async Task<AesCbcHmacPushOutboxProtector> GetOutboxProtectorAsync(CancellationToken cancellationToken = default)
    {
        // Losing the creation race means that another writer has stored keys. The next turn reads
        // those and drops the ones made here, so that all callers seal with the same pair.
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            using var known = await ReadRecordAsync(cancellationToken).ConfigureAwait(false);
            // The protector is built before the using wipes the record's arrays, which hold only
            // zeros once this method has returned.
            if (known is not null)
                return known.CreateProtector();
            // A placeholder with keys but no identity. It takes revision 1, so the first
            // enrollment saved after it has to expect 1, not 0.
            using var made = NewRecord(new PushInstallationEnrollmentSnapshot(serverBaseUrl, appId, null, null, null, 0, 1));
            if (await CompareExchangeAsync(null, Encode(made), cancellationToken).ConfigureAwait(false))
                return made.CreateProtector();
        }
        throw Conflict();
    }

    /// <summary>
    /// Gives a record of the current version, or null when the vault is empty. The caller owns it
    /// and must dispose it to wipe the keys.
    /// </summary>
    private async Task<Record?> ReadRecordAsync(CancellationToken cancellationToken)
    {
        for (var attempt = 0; attempt < MaximumConflicts; attempt++)
        {
            var raw = await PushInstallationEnrollment.AskStorage(() => vault.ReadAsync(cancellationToken), cancellationToken).ConfigureAwait(false);
            if (raw is null)
                return null;
            var record = Decode(raw);
            if (!record.Legacy)
                return record;
            try
            {
                // Encode writes the current version whatever was read, so encoding a legacy record
                // is the whole conversion.
                var converted = Encode(record);
                if (await CompareExchangeAsync(raw, converted, cancellationToken).ConfigureAwait(false))
                {
                    // Raw has to follow the vault: a later save compares against it and would lose
                    // every time if it still held the version 2 text.
                    record.Raw = converted;
                    record.Legacy = false;
                    return record;
                }
            }
            catch
            {
                // The caller never receives this record when the exchange throws, so its keys are
                // wiped here.
                record.Dispose();
                throw;
            }
            // Somebody changed the text during the conversion. This copy is stale; wipe it and
            // read again.
            record.Dispose();
        }
        throw Conflict();
    }

    private Task<bool> CompareExchangeAsync(string? expectedValue, string replacementValue, CancellationToken cancellationToken) =>
        PushInstallationEnrollment.AskStorage(() => vault.CompareExchangeAsync(expectedValue, replacementValue, cancellationToken), cancellationToken);

    private static PushInstallationEnrollmentException InvalidState() => new("enrollment_secure_storage_invalid");

    private static PushInstallationEnrollmentException Conflict() => new("enrollment_storage_conflict");

    /// <summary>
    /// Turns vault text into a checked record that the caller must dispose. Whatever goes wrong,
    /// from bad Base64 to a foreign app ID, comes out as the same error without its cause.
    /// </summary>
    private Record Decode(string raw)
    {
        Record? record = null;
        var bytes = Array.Empty<byte>();
        try
        {
            // Checked before decoding, so oversized text never gets a buffer.
            if (raw.Length is < 1 or > MaximumRecordCharacters)
                throw InvalidState();
            bytes = Convert.FromBase64String(raw);
            // Still needed after the character limit: 87,384 characters without padding decode to
            // 65,538 bytes, two too many.
            if (bytes.Length > MaximumRecordBytes)
                throw InvalidState();
            record = ReadFields(bytes);
            record.Raw = raw;
            if (record.Legacy)
                ValidateLegacySnapshot(record.Snapshot);
            ValidateSnapshot(record.Snapshot);
            ValidateKeys(record);
            return record;
        }
        catch (Exception)
        {
            record?.Dispose();
            throw InvalidState();
        }
        finally
        {
            CryptographicOperations.ZeroMemory(bytes);
        }
    }

    /// <summary>
    /// Reads the fields in the order in which Encode writes them; change both together. Version 2
    /// ends after the project ID and lacks the revision, the protector key ID and the retired list.
    /// </summary>
    private Record ReadFields(byte[] bytes)
    {
        using var reader = new BinaryReader(new MemoryStream(bytes), PushHttpValidation.StrictUtf8);
        // Encode writes null as an empty string, and this turns it back.
        string? Optional() => reader.ReadString() is { Length: > 0 } text ? text : null;

        var version = reader.ReadInt32();
        var isLegacy = version == 2 && acceptLegacyVersion2;
        if (!isLegacy && version != RecordVersion)
            throw InvalidState();
        if (reader.ReadString() != appId || reader.ReadString() != serverBaseUrl)
            throw InvalidState();
        var installationId = Optional();
        var credential = Optional();
        var clientSequence = reader.ReadInt64();
        // Read as a byte and not as a bool, because ReadBoolean would take any nonzero value for
        // true.
        var deleted = reader.ReadByte();
        if (deleted > 1)
            throw InvalidState();
        // ReadBytes returns a shorter array at the end of the stream instead of throwing;
        // ValidateKeys checks the lengths.
        var encryptionKey = reader.ReadBytes(KeyBytes);
        var authenticationKey = reader.ReadBytes(KeyBytes);
        // From here until the Record takes the keys over, nobody else would wipe them on failure.
        try
        {
            var projectId = Optional();
            // Conversion starts the count at 1, as if the record had been saved once.
            var revision = isLegacy ? 1 : reader.ReadInt64();
            var protectorKeyId = isLegacy ? legacyProtectorKeyId! : reader.ReadString();
            // Written as a signed number and read as unsigned: a negative count turns into a huge
            // one and fails the limit below.
            var retiredCount = isLegacy ? 0 : reader.ReadUInt32();
            if (retiredCount > PushInstallationEnrollment.MaximumRetiredInstallations)
                throw InvalidState();
            var retired = new List<PushRetiredInstallationCredential>();
            for (var i = 0; i < retiredCount; i++)
                retired.Add(new PushRetiredInstallationCredential(reader.ReadString(), reader.ReadString(), reader.ReadString()));
            // Leftover bytes mean that the layout isn't the expected one, so the record is
            // refused.
            if (reader.BaseStream.Position != bytes.Length)
                throw InvalidState();
            var snapshot = new PushInstallationEnrollmentSnapshot(
                serverBaseUrl, appId, credential, projectId, installationId, clientSequence, revision, retired, deleted == 1);
            return new Record(snapshot, encryptionKey, authenticationKey, protectorKeyId) { Legacy = isLegacy };
        }
        catch
        {
            CryptographicOperations.ZeroMemory(encryptionKey);
            CryptographicOperations.ZeroMemory(authenticationKey);
            throw;
        }
    }

    private string Encode(Record record)
    {
        // A stream over a fixed array can't grow: too much data throws NotSupportedException, and
        // all plain bytes stay in this one buffer, which the finally block wipes. A growing stream
        // would leave key copies in the buffers it drops.
        var bytes = new byte[MaximumRecordBytes];
        try
        {
            using var writer = new BinaryWriter(new MemoryStream(bytes), PushHttpValidation.StrictUtf8);
            var snapshot = record.Snapshot;
            writer.Write(RecordVersion);
            writer.Write(appId);
            writer.Write(serverBaseUrl);
            writer.Write(snapshot.InstallationId ?? "");
            writer.Write(snapshot.Credential ?? "");
            writer.Write(snapshot.ClientSequence);
            writer.Write(snapshot.IsDeleted);
            writer.Write(record.EncryptionKey);
            writer.Write(record.AuthenticationKey);
            writer.Write(snapshot.ProjectId ?? "");
            writer.Write(snapshot.Revision);
            writer.Write(record.ProtectorKeyId);
            writer.Write(snapshot.RetiredInstallations.Count);
            foreach (var retired in snapshot.RetiredInstallations)
            {
                writer.Write(retired.ProjectId);
                writer.Write(retired.InstallationId);
                writer.Write(retired.Credential);
            }
            // Only the written part is encoded, not the zeros behind it.
            return Convert.ToBase64String(bytes, 0, (int)writer.BaseStream.Position);
        }
        catch (NotSupportedException)
        {
            // More than fits.
            throw InvalidState();
        }
        finally
        {
            CryptographicOperations.ZeroMemory(bytes);
        }
    }

    private static Record NewRecord(PushInstallationEnrollmentSnapshot snapshot)
    {
        var encryptionKey = new byte[KeyBytes];
        var authenticationKey = new byte[KeyBytes];
        RandomNumberGenerator.Fill(encryptionKey);
        // Two equal keys would be refused by ValidateKeys at the next read, so the second is drawn
        // until it differs.
        do
            RandomNumberGenerator.Fill(authenticationKey);
        while (CryptographicOperations.FixedTimeEquals(encryptionKey, authenticationKey));
        return new Record(snapshot, encryptionKey, authenticationKey, FreshProtectorKeyId);
    }

    private static void ValidateProtectorKeyId(string? keyId)
    {
        try
        {
            PushOutboxValidation.RequireSafeCode(keyId, nameof(keyId));
            // 64 characters pass; with 65 the code falls through to the same exception as for a
            // malformed ID.
            if (keyId!.Length <= 64)
                return;
        }
        catch (ArgumentException)
        {
            // Said below.
        }
        throw new ArgumentException("A valid explicit outbox protector key ID is required.", nameof(keyId));
    }

    /// <summary>
    /// A bad key ID throws ArgumentException here, which Decode turns into the storage error.
    /// </summary>
    private static void ValidateKeys(Record record)
    {
        ValidateProtectorKeyId(record.ProtectorKeyId);
        if (record.EncryptionKey.Length != KeyBytes || record.AuthenticationKey.Length != KeyBytes
            || CryptographicOperations.FixedTimeEquals(record.EncryptionKey, record.AuthenticationKey))
            throw InvalidState();
    }

    private void ValidateSnapshot(PushInstallationEnrollmentSnapshot snapshot)
    {
        try
        {
            PushInstallationEnrollment.ValidateSnapshot(snapshot, serverBaseUrl, appId);
        }
        catch (Exception)
        {
            throw InvalidState();
        }
    }

    /// <summary>
    /// Additional rules for version 2, applied before the common ones. Without an installation ID
    /// there is nothing to check here; with one, both IDs and the credential must be present, and
    /// neither ID may contain the credential.
    /// </summary>
    private static void ValidateLegacySnapshot(PushInstallationEnrollmentSnapshot snapshot)
    {
        static bool IsLegacyIdentifier(string? value) =>
            value is { Length: >= 1 and <= 200 } && value.All(unit => char.IsAsciiLetterOrDigit(unit) || unit is '-' or '_');

        if (snapshot.InstallationId is null)
            return;
        // The order matters: the null checks come before the Contains calls that rely on them.
        if (!IsLegacyIdentifier(snapshot.InstallationId) || !IsLegacyIdentifier(snapshot.ProjectId) || snapshot.Credential is null
            || snapshot.InstallationId.Contains(snapshot.Credential) || snapshot.ProjectId!.Contains(snapshot.Credential))
            throw InvalidState();
    }

    /// <summary>
    /// The vault calls take no key, so this comparison is what stops a caller from using the store
    /// for another server or app.
    /// </summary>
    private void ValidateStorageKey(string storageKey)
    {
        if (storageKey != StorageKey)
            throw InvalidState();
    }

    /// <summary>Lives as long as one operation; then its keys are wiped.</summary>
    private sealed class Record(
        PushInstallationEnrollmentSnapshot snapshot, byte[] encryptionKey, byte[] authenticationKey, string protectorKeyId) : IDisposable
    {
        public PushInstallationEnrollmentSnapshot Snapshot { get; } = snapshot;

        public byte[] EncryptionKey { get; } = encryptionKey;

        public byte[] AuthenticationKey { get; } = authenticationKey;

        public string ProtectorKeyId { get; } = protectorKeyId;

        /// <summary>The text in the vault that this was read from.</summary>
        public string? Raw { get; set; }

        /// <summary>Read from the record of an earlier build and not written anew yet.</summary>
        public bool Legacy { get; set; }

        /// <summary>
        /// Clones the keys because both records are disposed on their own; with shared arrays,
        /// disposing one would zero the keys of the other.
        /// </summary>
        public Record WithSnapshot(PushInstallationEnrollmentSnapshot next) =>
            new(next, (byte[])EncryptionKey.Clone(), (byte[])AuthenticationKey.Clone(), ProtectorKeyId);

        public AesCbcHmacPushOutboxProtector CreateProtector() => new(ProtectorKeyId, EncryptionKey, AuthenticationKey);

        public void Dispose()
        {
            CryptographicOperations.ZeroMemory(EncryptionKey);
            CryptographicOperations.ZeroMemory(AuthenticationKey);
        }
    }
}
