/*
 * Tests the journal codec, which turns a queue state into protected bytes with a checksum and
 * back. State builds a sound state, and the tests send it through Encode and Decode, or through
 * EncodePayload and DecodePayload, which work without protector and sum. Between the two steps
 * they change bytes, break a rule of the state or swap the protector. Damage has to surface as a
 * PushOutboxCorruptionException and a wrong protector as a PushOutboxProtectionException.
 */
using Tamberly.Beaconry.ServerClient;

namespace Fablet.PushTests.Outbox;

public class JournalTests
{
    private static readonly PushOutboxStoreOptions Options = new();
    private static readonly PlaintextPushOutboxProtector Plain = new(true);

    /// <summary>
    /// Builds count operations of one installation with ordinals 1 to count, so the next ordinal is
    /// count + 1. The lease and the acknowledged step go to the first record, since a claim further
    /// back is refused on reading. The count must be at least 1.
    /// </summary>
    private static PushOutboxJournalState State(int count = 3)
    {
        var state = new PushOutboxJournalState { Generation = 5, NextQueueOrdinal = count + 1 };
        for (var i = 1; i <= count; i++)
        {
            var record = new PushOutboxJournalRecord(Sample.Operation($"o{i}", steps: 2), i);
            record.Steps.AddRange(record.Operation.Steps.Select(step => new PushOutboxJournalStep(step)));
            state.Records.Add(record);
        }
        var first = state.Records[0];
        first.LeaseOwnerId = "w";
        first.LeaseAcquiredAt = Sample.Now;
        first.LeaseExpiresAt = Sample.Now.AddMinutes(1);
        var step = first.Steps[0];
        step.State = PushOutboxStepState.Acknowledged;
        step.AttemptCount = 2;
        step.LastAttemptAt = step.TerminalAt = Sample.Now;
        step.ServerRevision = 7;
        step.ServerStatus = "active";
        return state;
    }

    [Fact]
    public void AJournalComesBackAsItWas()
    {
        // Pins the size of the fixed parts, so a change to their length shows even when Encode and
        // Decode still agree with each other.
        Assert.Equal(92 + Plain.ProtectorId.Length, PushOutboxJournalCodec.Encode(new PushOutboxJournalState(), Plain, Options).Length);
        using var protector = Sample.Protector();
        var state = State();
        var read = PushOutboxJournalCodec.Decode(PushOutboxJournalCodec.Encode(state, protector, Options), protector, Options);
        // Payloads are compared, not journals, because the protector gives other bytes on each
        // call.
        Assert.Equal(PushOutboxJournalCodec.EncodePayload(state, Options), PushOutboxJournalCodec.EncodePayload(read, Options));
        // The comparison above would miss a codec that drops the offset on both sides, so the
        // offset of Sample.Now is checked by itself.
        Assert.Equal(TimeSpan.FromHours(1), read.Records[0].LeaseAcquiredAt!.Value.Offset);
    }

    [Fact]
    public void EveryChangedByteIsNoticed()
    {
        using var protector = Sample.Protector();
        var journal = PushOutboxJournalCodec.Encode(State(1), protector, Options);
        for (var i = 0; i < journal.Length; i++)
        {
            journal[i] ^= 0x10;
            // Assert.Throws wants this exact type, so no changed byte may come out as a protection
            // fault.
            Assert.Throws<PushOutboxCorruptionException>(() => PushOutboxJournalCodec.Decode(journal, protector, Options));
            // The second XOR restores the byte, so just one byte is wrong at a time.
            journal[i] ^= 0x10;
        }
        // Here the protector stands alone, without the journal's sum in front of it, and has to
        // notice each changed byte itself.
        var payload = protector.Protect([1, 2, 3]);
        for (var i = 0; i < payload.Length; i++)
        {
            payload[i] ^= 1;
            Assert.Throws<PushOutboxProtectionException>(() => protector.Unprotect(payload));
            payload[i] ^= 1;
        }
    }

    /// <summary>With a sum that is right again: only the rules themselves stand between the damage and the queue.</summary>
    [Fact]
    public void DamageThatKeepsItsSumIsRefusedOrHarmless()
    {
        // The fixed seed makes a failing round repeatable.
        var random = new Random(7);
        var sound = PushOutboxJournalCodec.EncodePayload(State(), Options);
        for (var round = 0; round < 20_000; round++)
        {
            var payload = (byte[])sound.Clone();
            // Next(3) gives 0 to 2, so one to three bytes are overwritten, perhaps with the value
            // they had.
            for (var i = random.Next(3); i >= 0; i--)
                payload[random.Next(payload.Length)] = (byte)random.Next(256);
            // One round in four also loses its end, at least one byte of it.
            if (random.Next(4) == 0)
                payload = payload[..random.Next(payload.Length)];
            try
            {
                var read = PushOutboxJournalCodec.DecodePayload(payload, Options);
                // What is accepted must encode to the very same bytes, so no second spelling of a
                // state gets through. An exception of another type fails the test.
                Assert.Equal(payload, PushOutboxJournalCodec.EncodePayload(read, Options));
            }
            catch (PushOutboxCorruptionException)
            {
                // As it should be.
            }
        }
    }

    /// <summary>
    /// Each text is both the expected inner message and, by its first 12 characters, the choice of
    /// the damage.
    /// </summary>
    [Theory]
    [InlineData("An operation follows a delete barrier.")]
    [InlineData("A non-head outbox operation contains a claim.")]
    [InlineData("Duplicate or invalid outbox identity.")]
    [InlineData("Inconsistent terminal outbox step progress.")]
    [InlineData("Outbox step acknowledgements are not FIFO.")]
    [InlineData("Inconsistent outbox lease metadata.")]
    [InlineData("The outbox journal has invalid trailing data or counters.")]
    public void AJournalThatContradictsItselfIsRefused(string reason)
    {
        var state = State(2);
        var (first, second) = (state.Records[0], state.Records[1]);
        switch (reason[..12])
        {
            case "An operation":
                // It takes over ordinal 1, so the sole contradiction is that the second operation
                // of the same installation comes after it.
                var barrier = new PushOutboxJournalRecord(Sample.Operation("d", kind: PushOutboxOperationKind.DeleteInstallation), 1);
                barrier.Steps.Add(new PushOutboxJournalStep(barrier.Operation.Steps[0]));
                state.Records[0] = barrier;
                break;
            case "A non-head o":
                (second.LeaseOwnerId, second.LeaseAcquiredAt, second.LeaseExpiresAt) = ("w", Sample.Now, Sample.Now.AddMinutes(1));
                break;
            case "Duplicate or":
                state.Records[1] = first;
                break;
            // Two messages begin with the same 12 characters, so this guarded case has to stand
            // before the plain one.
            case "Inconsistent" when reason.Contains("terminal"):
                // The step stays acknowledged although it now has no attempt.
                first.Steps[0].AttemptCount = 0;
                break;
            case "Inconsistent":
                first.LeaseOwnerId = null;
                break;
            case "Outbox step ":
                // The pending step2 now comes before the acknowledged step1.
                first.Steps.Reverse();
                break;
            default:
                // Ordinal 2 is already taken by the second record; the next one has to be 3.
                state.NextQueueOrdinal = 2;
                break;
        }
        // Encode writes the contradiction without complaint and with a matching sum, so the
        // refusal comes from the rules in Decode.
        var journal = PushOutboxJournalCodec.Encode(state, Plain, Options);
        var fault = Assert.Throws<PushOutboxCorruptionException>(() => PushOutboxJournalCodec.Decode(journal, Plain, Options));
        Assert.Equal(("The protected outbox payload is malformed.", reason), (fault.Message, fault.InnerException!.Message));
    }

    [Fact]
    public void AJournalNeedsItsOwnProtector()
    {
        using var protector = Sample.Protector();
        var journal = PushOutboxJournalCodec.Encode(State(), protector, Options);
        var fault = Assert.Throws<PushOutboxProtectionException>(() => PushOutboxJournalCodec.Decode(journal, Plain, Options));
        Assert.Equal("The outbox journal requires a different protector.", fault.Message);
        // This protector has the same id but other keys, so comparing ids does not stop it and the
        // keys must.
        using var sameName = Sample.Protector(9);
        Assert.Throws<PushOutboxProtectionException>(() => PushOutboxJournalCodec.Decode(journal, sameName, Options));
        // Equal content must not give equal protected bytes.
        Assert.NotEqual(protector.Protect([]), protector.Protect([]));
    }
}
