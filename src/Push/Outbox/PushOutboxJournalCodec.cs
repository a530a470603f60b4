/*
 * Turns the outbox's state into one sealed byte array and back. Encode writes the payload, has the
 * protector seal it, puts the envelope around it and appends the SHA-256 sum. Decode undoes this
 * from the outside in: size and sum, envelope fields, unsealing, then each record with its steps,
 * and last the rules that hold between records. The write and read methods mirror each other field
 * by field and must change together. Damage surfaces as PushOutboxCorruptionException, trouble
 * with the protector as PushOutboxProtectionException.
 */
using System.Security.Cryptography;

namespace Tamberly.Beaconry.ServerClient;

/// <summary>
/// A journal as a file: signature, version, protector, generation, sealed payload, and a sum over all of it. Reading believes nothing:
/// one rule broken anywhere, and the whole journal is refused.
/// </summary>
internal static class PushOutboxJournalCodec
{
    public const int EnvelopeVersion = 1;
    /// <summary>
    /// ReadPayload accepts this number alone. Raising it without a branch for the old layout makes
    /// the journals already on disk count as damaged.
    /// </summary>
    public const int CurrentPayloadVersion = 2;
    public const int ChecksumLength = SHA256.HashSizeInBytes;
    public const int MaximumProtectorIdUtf8Bytes = 128;
    public const int MaximumPathSegmentUtf8Bytes = 2048;

    private const int MaximumOwnerIdUtf8Bytes = 128;
    private const int MaximumSafeCodeUtf8Bytes = 128;

    public static ReadOnlySpan<byte> EnvelopeMagic => "BCNOBX01"u8;

    public static ReadOnlySpan<byte> PayloadMagic => "BCNSTA01"u8;

    /// <summary>
    /// Writes the generation as it finds it in the state, once in the envelope and once in the
    /// sealed payload; Decode compares the two.
    /// </summary>
    public static byte[] Encode(PushOutboxJournalState state, IPushOutboxProtector protector, PushOutboxStoreOptions options)
    {
        var protectorId = PushOutboxValidation.RequireIdentifier(
            protector.ProtectorId, "protector.ProtectorId", MaximumProtectorIdUtf8Bytes);
        // Protect takes over the plaintext array and wipes it, whether sealing works or not, so
        // nothing else may hold on to it.
        var payload = Protect(EncodePayload(state, options), protector);
        using var envelope = new PushJournalWriter();
        try
        {
            // An early stop, before an oversized payload is copied into the envelope.
            if (payload.Length > options.MaximumJournalBytes)
                throw TooLarge();
            envelope.Write(EnvelopeMagic);
            envelope.Write(EnvelopeVersion);
            envelope.WriteString(protectorId, MaximumProtectorIdUtf8Bytes);
            envelope.Write(state.Generation);
            envelope.Write(payload.Length);
            envelope.Write(payload);
            // The limit is for the whole file. With a protector id of 21 bytes the envelope adds
            // 81: 8 signature, 4 version, 25 id with its length, 8 generation, 4 payload length
            // and 32 sum.
            if (envelope.Length + ChecksumLength > options.MaximumJournalBytes)
                throw TooLarge();
            // Has to be the last write, since the sum covers what stands before it and Decode
            // looks for it at the very end.
            envelope.Write(SHA256.HashData(envelope.Written));
            return envelope.ToArray();
        }
        finally
        {
            CryptographicOperations.ZeroMemory(payload);
        }
    }

    private static InvalidOperationException TooLarge() => new("The protected outbox journal exceeds its configured size limit.");

    private static byte[] Protect(byte[] plaintext, IPushOutboxProtector protector)
    {
        byte[]? payload;
        try
        {
            payload = protector.Protect(plaintext);
            // The plaintext is wiped below, and with it a result that is the same array.
            if (ReferenceEquals(payload, plaintext))
                payload = (byte[])plaintext.Clone();
        }
        catch (Exception)
        {
            // The protector's own exception isn't attached, so neither its message nor its details
            // reach logs through this one.
            throw new PushOutboxProtectionException("The outbox protector could not protect the journal.");
        }
        finally
        {
            CryptographicOperations.ZeroMemory(plaintext);
        }
        // A null result passes the reference check above and is refused here, after the plaintext
        // has been wiped.
        return payload ?? throw new PushOutboxProtectionException("The outbox protector returned no protected journal.");
    }

    /// <exception cref="PushOutboxCorruptionException">The bytes are damaged.</exception>
    /// <exception cref="PushOutboxProtectionException">They may be sound, but not for this protector.</exception>
    public static PushOutboxJournalState Decode(byte[]? envelope, IPushOutboxProtector protector, PushOutboxStoreOptions options)
    {
        // The least is 8 + 4 + 32 = 44 bytes, enough to cut off the sum. An envelope that is
        // longer but still incomplete fails later, when the reader runs out of bytes.
        if (envelope is null || envelope.Length < EnvelopeMagic.Length + 4 + ChecksumLength || envelope.Length > options.MaximumJournalBytes)
            throw new PushOutboxCorruptionException("An outbox journal has an invalid length.");
        Span<byte> sum = stackalloc byte[ChecksumLength];
        // Comes before any field is read, so a torn or altered file is reported as damaged and
        // never reaches the protector.
        SHA256.HashData(envelope.AsSpan(..^ChecksumLength), sum);
        if (!CryptographicOperations.FixedTimeEquals(sum, envelope.AsSpan(^ChecksumLength..)))
            throw new PushOutboxCorruptionException("An outbox journal checksum is invalid.");
        try
        {
            return DecodeEnvelope(envelope, protector, options);
        }
        catch (Exception exception) when (IsMalformed(exception))
        {
            throw new PushOutboxCorruptionException("An outbox journal is malformed.", exception);
        }
    }

    /// <summary>
    /// EndOfStreamException counts as an IOException, and a timestamp out of range as an
    /// ArgumentException. The outbox's own two exceptions derive straight from Exception, so they
    /// pass this filter unwrapped and keep their meaning for the caller.
    /// </summary>
    private static bool IsMalformed(Exception exception) =>
        exception is InvalidDataException or IOException or ArgumentException or OverflowException or FormatException;

    private static PushOutboxJournalState DecodeEnvelope(byte[] envelope, IPushOutboxProtector protector, PushOutboxStoreOptions options)
    {
        var reader = new PushJournalReader(envelope);
        RequireMagic(ref reader, EnvelopeMagic);
        if (reader.ReadInt32() != EnvelopeVersion)
            throw new InvalidDataException("Unsupported outbox envelope version.");
        var storedId = reader.ReadString(MaximumProtectorIdUtf8Bytes);
        string activeId;
        try
        {
            // Has its own catch so that a badly set up protector isn't mistaken for a malformed
            // journal by the filter in Decode.
            activeId = PushOutboxValidation.RequireIdentifier(
                protector.ProtectorId, "protector.ProtectorId", MaximumProtectorIdUtf8Bytes);
        }
        catch (Exception)
        {
            throw new PushOutboxProtectionException("The active outbox protector has an invalid identifier.");
        }
        // Compared before unsealing, so that a journal made with another protector is reported as
        // such instead of as one that failed to open. Upper and lower case count as different.
        if (storedId != activeId)
            throw new PushOutboxProtectionException("The outbox journal requires a different protector.");
        var generation = reader.ReadInt64();
        if (generation < 0)
            throw new InvalidDataException("Invalid outbox generation.");
        var length = reader.ReadInt32();
        // The payload must fill exactly the room up to the sum. In a file of 1000 bytes with a
        // protector id of 21, 49 bytes come before the payload, 951 remain, and the only valid
        // length is 919.
        if (length < 0 || length != reader.Remaining - ChecksumLength)
            throw new InvalidDataException("Invalid protected outbox payload length.");
        // A copy, so that the wipe below leaves the caller's envelope as it was.
        var payload = reader.ReadExact(length).ToArray();
        byte[]? plaintext = null;
        try
        {
            try
            {
                plaintext = protector.Unprotect(payload);
            }
            catch (Exception)
            {
                throw new PushOutboxProtectionException("The outbox protector could not open the journal.");
            }
            // A null or oversized result is put down to the protector, not to the file, whose sum
            // has already matched.
            if (plaintext is null || plaintext.Length > options.MaximumJournalBytes)
                throw new PushOutboxProtectionException("The outbox protector returned an invalid plaintext journal.");
            var state = DecodePayload(plaintext, options);
            // The outer generation can be read without opening the seal. If the two differ,
            // envelope and payload don't belong together.
            if (state.Generation != generation)
                throw new InvalidDataException("Outbox generations do not match.");
            return state;
        }
        finally
        {
            // Runs on failure too. A plaintext that is still null becomes an empty span, for which
            // this does nothing.
            CryptographicOperations.ZeroMemory(payload);
            CryptographicOperations.ZeroMemory(plaintext);
        }
    }

    /// <summary>
    /// The reader is a struct: passed by value, a copy would move past the signature and the caller
    /// would read it again as the next field.
    /// </summary>
    private static void RequireMagic(ref PushJournalReader reader, ReadOnlySpan<byte> magic)
    {
        if (!reader.ReadExact(magic.Length).SequenceEqual(magic))
            throw new InvalidDataException("Invalid outbox journal signature.");
    }

    internal static byte[] EncodePayload(PushOutboxJournalState state, PushOutboxStoreOptions options)
    {
        // ReadPayload applies the same limit, so a journal with more records than this could not
        // be read back with these options.
        if (state.Records.Count > options.MaximumOperations)
            throw new InvalidOperationException("The outbox operation-count limit has been reached.");
        using var payload = new PushJournalWriter();
        payload.Write(PayloadMagic);
        payload.Write(CurrentPayloadVersion);
        payload.Write(state.Generation);
        payload.Write(state.NextQueueOrdinal);
        payload.Write(state.Records.Count);
        // ReadPayload demands rising ordinals, whatever the order of the list in memory.
        foreach (var record in state.Records.OrderBy(record => record.QueueOrdinal))
        {
            WriteRecord(payload, record);
            // Checked after each record, so the buffer outgrows the limit by one record at most.
            if (payload.Length > options.MaximumJournalBytes)
                throw new InvalidOperationException("The outbox journal exceeds its configured size limit.");
        }
        return payload.ToArray();
    }

    /// <summary>
    /// The order of these writes is the file format. A field added, dropped or moved here needs the
    /// same change in ReadRecord or ReadStep, and a new payload version.
    /// </summary>
    private static void WriteRecord(PushJournalWriter payload, PushOutboxJournalRecord record)
    {
        var operation = record.Operation;
        payload.WriteString(operation.OperationId, PushOutboxOperation.MaximumOperationIdUtf8Bytes);
        payload.WriteString(operation.InstallationId, PushOutboxOperation.MaximumInstallationIdUtf8Bytes);
        payload.WriteString(operation.ServerBaseUrl, PushOutboxOperation.MaximumServerBaseUrlUtf8Bytes);
        payload.Write((int)operation.Kind);
        payload.Write(operation.ClientSequence);
        payload.WriteTimestamp(operation.ObservedAt);
        payload.WriteTimestamp(operation.CreatedAt);
        payload.Write(record.QueueOrdinal);
        payload.WriteNullableTimestamp(record.TerminalAt);
        payload.WriteString(record.LeaseOwnerId, MaximumOwnerIdUtf8Bytes, mayBeAbsent: true);
        payload.WriteNullableTimestamp(record.LeaseAcquiredAt);
        payload.WriteNullableTimestamp(record.LeaseExpiresAt);
        payload.Write(record.Steps.Count);
        foreach (var progress in record.Steps)
        {
            var step = progress.Step;
            payload.WriteString(step.StepId, PushOutboxStep.MaximumStepIdUtf8Bytes);
            payload.Write((int)step.Method);
            payload.Write(step.PathSegments.Count);
            foreach (var segment in step.PathSegments)
                payload.WriteString(segment, MaximumPathSegmentUtf8Bytes);
            payload.WriteString(step.JsonBody, PushOutboxStep.MaximumJsonBodyUtf8Bytes, mayBeAbsent: true);
            payload.WriteString(step.IdempotencyKey, PushOutboxStep.MaximumIdempotencyKeyUtf8Bytes, mayBeAbsent: true);
            payload.Write((int)progress.State);
            payload.Write(progress.AttemptCount);
            payload.Write(progress.AuthenticationRefreshCount);
            payload.WriteNullableTimestamp(progress.LastAttemptAt);
            payload.WriteNullableTimestamp(progress.NextAttemptAt);
            payload.WriteNullableTimestamp(progress.TerminalAt);
            payload.WriteString(progress.LastSafeCode, MaximumSafeCodeUtf8Bytes, mayBeAbsent: true);
            payload.WriteNullableInt64(progress.ServerRevision);
            payload.WriteString(progress.ServerStatus, PushOutboxStepRecord.MaximumServerStatusLength, mayBeAbsent: true);
        }
    }

    /// <summary>
    /// Wraps damage inside the seal itself, because this method can also be called without Decode
    /// around it.
    /// </summary>
    internal static PushOutboxJournalState DecodePayload(ReadOnlySpan<byte> plaintext, PushOutboxStoreOptions options)
    {
        try
        {
            return ReadPayload(new PushJournalReader(plaintext), options);
        }
        catch (Exception exception) when (IsMalformed(exception))
        {
            throw new PushOutboxCorruptionException("The protected outbox payload is malformed.", exception);
        }
    }

    private static PushOutboxJournalState ReadPayload(PushJournalReader reader, PushOutboxStoreOptions options)
    {
        RequireMagic(ref reader, PayloadMagic);
        if (reader.ReadInt32() != CurrentPayloadVersion)
            throw new InvalidDataException("Unsupported outbox payload version.");
        // Initializers run in the order they are written, so swapping these two would swap the
        // values.
        var state = new PushOutboxJournalState { Generation = reader.ReadInt64(), NextQueueOrdinal = reader.ReadInt64() };
        if (state.NextQueueOrdinal < 1 || state.Generation < 0)
            throw new InvalidDataException("Invalid outbox journal counters.");
        var count = reader.ReadInt32();
        if (count < 0 || count > options.MaximumOperations)
            throw new InvalidDataException("Invalid outbox operation count.");
        var operationIds = new HashSet<string>(StringComparer.Ordinal);
        var deleted = new HashSet<string>(StringComparer.Ordinal);
        // Starting at zero makes 1 the lowest valid ordinal. Gaps are fine, repeats aren't: 3, 7
        // passes, 3, 7, 7 is refused at the third record.
        var lastOrdinal = 0L;
        for (var i = 0; i < count; i++)
        {
            var record = ReadRecord(ref reader);
            if (!operationIds.Add(record.Operation.OperationId) || record.QueueOrdinal <= lastOrdinal)
                throw new InvalidDataException("Duplicate or invalid outbox identity.");
            lastOrdinal = record.QueueOrdinal;
            // Looked up before the record's own installation is added, so the deletion itself gets
            // through, while a later record of that installation, even a second deletion, is
            // refused. Other installations aren't affected.
            if (deleted.Contains(record.Operation.InstallationId))
                throw new InvalidDataException("An operation follows a delete barrier.");
            if (record.Operation.IsDeleteBarrier)
                deleted.Add(record.Operation.InstallationId);
            state.Records.Add(record);
        }
        // The next ordinal must lie above the last one in use: if the last record has 7, it is at
        // least 8. Otherwise a new record could share an ordinal or sort ahead of older ones.
        if (reader.Remaining > 0 || state.NextQueueOrdinal <= lastOrdinal)
            throw new InvalidDataException("The outbox journal has invalid trailing data or counters.");
        RequireClaimsOnHeadsOnly(state.Records);
        return state;
    }

    /// <summary>
    /// An installation's head is its first pending record; ended ones don't count. With 1 succeeded
    /// and 2 and 3 pending, a claim on 2 is fine and a claim on 3 is refused. Relies on the records
    /// being in queue order.
    /// </summary>
    private static void RequireClaimsOnHeadsOnly(List<PushOutboxJournalRecord> records)
    {
        var installations = new HashSet<string>(StringComparer.Ordinal);
        // The installation is added for each pending record, claimed or not, so the lease has to
        // be tested last. Tested first, an unclaimed head would go unnoticed and a claim behind it
        // would pass.
        foreach (var record in records)
            if (record.State == PushOutboxOperationState.Pending
                && !installations.Add(record.Operation.InstallationId)
                && record.LeaseOwnerId is not null)
                throw new InvalidDataException("A non-head outbox operation contains a claim.");
    }

    private static PushOutboxJournalRecord ReadRecord(ref PushJournalReader reader)
    {
        var operationId = reader.ReadString(PushOutboxOperation.MaximumOperationIdUtf8Bytes);
        var installationId = reader.ReadString(PushOutboxOperation.MaximumInstallationIdUtf8Bytes);
        var serverBaseUrl = reader.ReadString(PushOutboxOperation.MaximumServerBaseUrlUtf8Bytes);
        var kind = (PushOutboxOperationKind)reader.ReadInt32();
        var clientSequence = reader.ReadInt64();
        var observedAt = reader.ReadTimestamp();
        var createdAt = reader.ReadTimestamp();
        var queueOrdinal = reader.ReadInt64();
        var terminalAt = reader.ReadNullableTimestamp();
        var leaseOwnerId = reader.ReadNullableString(MaximumOwnerIdUtf8Bytes);
        var leaseAcquiredAt = reader.ReadNullableTimestamp();
        var leaseExpiresAt = reader.ReadNullableTimestamp();
        var stepCount = reader.ReadInt32();
        // Tested before the list is allocated, so a damaged count can't ask for a huge one.
        if (stepCount is < 1 or > PushOutboxOperation.MaximumSteps)
            throw new InvalidDataException("Invalid outbox step count.");
        var steps = new List<PushOutboxJournalStep>(stepCount);
        for (var i = 0; i < stepCount; i++)
            steps.Add(ReadStep(ref reader));
        // The flag isn't stored, so it is worked out from the URL: true for an absolute http
        // address, false for https or text that doesn't parse.
        var isDevelopmentHttp = Uri.TryCreate(serverBaseUrl, UriKind.Absolute, out var uri) && uri.Scheme == Uri.UriSchemeHttp;
        var operation = new PushOutboxOperation(
            operationId, installationId, serverBaseUrl, kind, clientSequence, observedAt, createdAt, steps.Select(step => step.Step),
            isDevelopmentHttp);
        // The text must match the constructor's result character by character, so the operation in
        // memory never differs from what the file says.
        if (operation.ServerBaseUrl != serverBaseUrl)
            throw new InvalidDataException("The persisted server base URL is not canonical.");
        var record = new PushOutboxJournalRecord(operation, queueOrdinal)
        {
            TerminalAt = terminalAt,
            LeaseOwnerId = leaseOwnerId,
            LeaseAcquiredAt = leaseAcquiredAt,
            LeaseExpiresAt = leaseExpiresAt,
        };
        record.Steps.AddRange(steps);
        // Needs the steps in place, since it walks them and reads the last one's end time.
        ValidateRecordProgress(record);
        return record;
    }

    private static PushOutboxJournalStep ReadStep(ref PushJournalReader reader)
    {
        var stepId = reader.ReadString(PushOutboxStep.MaximumStepIdUtf8Bytes);
        var method = (PushHttpMethod)reader.ReadInt32();
        var segmentCount = reader.ReadInt32();
        if (segmentCount is < 1 or > PushOutboxStep.MaximumPathSegments)
            throw new InvalidDataException("Invalid outbox path count.");
        var segments = new string[segmentCount];
        for (var i = 0; i < segmentCount; i++)
            segments[i] = reader.ReadString(MaximumPathSegmentUtf8Bytes);
        var jsonBody = reader.ReadNullableString(PushOutboxStep.MaximumJsonBodyUtf8Bytes);
        var idempotencyKey = reader.ReadNullableString(PushOutboxStep.MaximumIdempotencyKeyUtf8Bytes);
        // The initializers below read from the stream as they run, from top to bottom. Their order
        // must stay that of WriteRecord; sorting them would give fields each other's bytes.
        var step = new PushOutboxJournalStep(new PushOutboxStep(stepId, method, segments, jsonBody, idempotencyKey))
        {
            State = (PushOutboxStepState)reader.ReadInt32(),
            AttemptCount = reader.ReadInt32(),
            AuthenticationRefreshCount = reader.ReadInt32(),
            LastAttemptAt = reader.ReadNullableTimestamp(),
            NextAttemptAt = reader.ReadNullableTimestamp(),
            TerminalAt = reader.ReadNullableTimestamp(),
            LastSafeCode = reader.ReadNullableString(MaximumSafeCodeUtf8Bytes),
            ServerRevision = reader.ReadNullableInt64(),
            ServerStatus = reader.ReadNullableString(PushOutboxStepRecord.MaximumServerStatusLength),
        };
        ValidateProgress(step);
        return step;
    }

    /// <summary>
    /// Checks one step by itself; how steps fit together is left to ValidateRecordProgress. The
    /// general rules come first, then those for pending steps, then those for ended ones.
    /// </summary>
    private static void ValidateProgress(PushOutboxJournalStep step)
    {
        static void Require(bool holds, string sentence)
        {
            if (!holds)
                throw new InvalidDataException(sentence);
        }

        const string inconsistentEnd = "Inconsistent terminal outbox step progress.";
        const string inconsistentPending = "Inconsistent pending outbox step progress.";
        // Refreshes are part of the attempts, and one is the most: 3 attempts with 1 refresh are
        // valid, 0 attempts with 1 refresh aren't. The state's number must also be one the enum
        // defines.
        Require(
            Enum.IsDefined(step.State) && step.AttemptCount >= 0 && step.AuthenticationRefreshCount <= step.AttemptCount
                && step.AuthenticationRefreshCount is 0 or 1,
            "Invalid outbox step progress.");
        if (step.LastSafeCode is not null)
            PushOutboxValidation.RequireSafeCode(step.LastSafeCode, "lastSafeCode");
        Require(step.ServerRevision is null or >= 0, "Invalid outbox server revision.");
        if (step.ServerStatus is not null)
        {
            PushOutboxValidation.RequireSafeCode(step.ServerStatus, "serverStatus");
            Require(step.ServerStatus.Length <= PushOutboxStepRecord.MaximumServerStatusLength, "Invalid outbox server status length.");
        }
        // A revision or status is the server's answer to a step it accepted, so a pending or
        // failed step can't have one.
        Require(
            step.State == PushOutboxStepState.Acknowledged || (step.ServerRevision is null && step.ServerStatus is null),
            "Only an acknowledged outbox step can contain server metadata.");
        if (step.State == PushOutboxStepState.Pending)
        {
            var wasTried = step.AttemptCount > 0;
            // The attempt count decides about the rest: at 0 there is no last attempt, next
            // attempt or code, from 1 on there are all three. A pending step has no end time
            // either way.
            Require(
                step.TerminalAt is null && step.LastAttemptAt.HasValue == wasTried && step.NextAttemptAt.HasValue == wasTried
                    && step.LastSafeCode is not null == wasTried,
                inconsistentPending);
            // Equal times are allowed and mean a retry without delay. The comparison is between
            // instants, so different offsets don't matter.
            Require(!wasTried || step.NextAttemptAt >= step.LastAttemptAt, "Invalid outbox retry schedule.");
            return;
        }
        // An ended step was tried at least once and has nothing scheduled. A failure must say why
        // in its code; an acknowledged step may have a code or none.
        Require(
            step.TerminalAt.HasValue && step.LastAttemptAt.HasValue && step.NextAttemptAt is null && step.AttemptCount >= 1
                && (step.State == PushOutboxStepState.Acknowledged || step.LastSafeCode is not null),
            inconsistentEnd);
        // The last attempt is the one that ended the step, so both times must agree.
        Require(PushOutboxValidation.TimestampEquals(step.TerminalAt, step.LastAttemptAt), "Invalid terminal outbox step timestamp.");
    }

    private static void ValidateRecordProgress(PushOutboxJournalRecord record)
    {
        // Turns true at the first step that isn't acknowledged; behind it only pending steps may
        // follow. Acknowledged, failed, pending is valid; pending, acknowledged and failed, failed
        // are both refused.
        var isBehindEnd = false;
        foreach (var step in record.Steps)
        {
            if (isBehindEnd && step.State == PushOutboxStepState.Acknowledged)
                throw new InvalidDataException("Outbox step acknowledgements are not FIFO.");
            if (isBehindEnd && step.State == PushOutboxStepState.FailedPermanently)
                throw new InvalidDataException("Invalid outbox failure ordering.");
            isBehindEnd |= step.State != PushOutboxStepState.Acknowledged;
        }
        var state = record.State;
        // True in both bad cases: a pending operation with an end time, and an ended one without.
        if (record.TerminalAt.HasValue == (state == PushOutboxOperationState.Pending))
            throw new InvalidDataException("Inconsistent outbox operation terminal metadata.");
        // Owner and both times come together or not at all. Whether the lease has run out isn't
        // asked here, as there is no clock to compare with; an expired one is read like any other.
        if (record.LeaseOwnerId is not null)
        {
            PushOutboxValidation.RequireIdentifier(record.LeaseOwnerId, "leaseOwnerId", MaximumOwnerIdUtf8Bytes);
            // Comparing with null gives false, so the negated form also refuses a lease that lacks
            // one of its times. Written as "expires <= acquired", it would let that pass.
            if (state != PushOutboxOperationState.Pending || !(record.LeaseExpiresAt > record.LeaseAcquiredAt))
                throw new InvalidDataException("Inconsistent active outbox lease metadata.");
        }
        else if (record.LeaseAcquiredAt.HasValue || record.LeaseExpiresAt.HasValue)
        {
            throw new InvalidDataException("Inconsistent outbox lease metadata.");
        }
        // An operation succeeds with its last step, so it carries that step's time. There is at
        // least one step, as ReadRecord refuses a count of zero.
        if (state == PushOutboxOperationState.Succeeded
            && !PushOutboxValidation.TimestampEquals(record.Steps[^1].TerminalAt, record.TerminalAt))
            throw new InvalidDataException("Inconsistent outbox completion timestamp.");
        // The loop above lets through one failed step at most, so Find can't pick the wrong one.
        // The operation ended when that step did, even if pending steps follow it.
        if (state == PushOutboxOperationState.FailedPermanently
            && !PushOutboxValidation.TimestampEquals(
                record.Steps.Find(step => step.State == PushOutboxStepState.FailedPermanently)!.TerminalAt, record.TerminalAt))
            throw new InvalidDataException("Inconsistent outbox failure timestamp.");
    }
}
