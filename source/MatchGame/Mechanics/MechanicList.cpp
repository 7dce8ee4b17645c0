/*
 * Runs a list of mechanics in order, as a single mechanic that can pause and resume. Apply goes
 * through the members, ApplyMember runs one and passes its commands on, and OnPassEnd does the
 * bookkeeping after a pass. The position and the change flags are in the state, so a later call
 * continues where a pause stopped. Fill must have added the members before the list is used.
 */
#include "MatchGame/Mechanics/MechanicList.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <atomic>

namespace MatchGame {

void MechanicList::Finalize(Queue &queue) {
    for (Mechanic *member : mechanics) {
        if (member->isEnabled)
            member->Finalize(queue);
    }
}

void MechanicList::FinalizeVisual(Queue &queue) {
    for (Mechanic *member : mechanics) {
        if (member->isEnabled)
            member->FinalizeVisual(queue);
    }
}

BlockModel *MechanicList::TrySpawnBlock(TileModel &tile, int distance) {
    // The order of the list is the priority: once an enabled member returns a block, the later
    // ones are not asked.
    for (Mechanic *member : mechanics) {
        if (BlockModel *block = member->isEnabled ? member->TrySpawnBlock(tile, distance) : nullptr)
            return block;
    }
    return nullptr;
}

BlockModel *MechanicList::TryReplaceSpawnBlock(BlockModel &block, Queue &queue) {
    for (Mechanic *member : mechanics) {
        if (BlockModel *replacement = member->isEnabled ? member->TryReplaceSpawnBlock(block, queue) : nullptr)
            return replacement;
    }
    return nullptr;
}

bool MechanicList::Apply(Queue &queue) {
    // If processing is still set, an earlier call was paused. ShouldApply and DoApply are then
    // skipped, and the list goes on at mechanicIndex.
    if (!state.processing) {
        if (!ShouldApply())
            return false;
        DoApply();
        // Comes after DoApply, so anything DoApply writes to this state is lost.
        state = {};
        // Returns before processing is set, as the loop below reads a member before it checks the
        // size.
        if (mechanics.empty())
            return false;
        state.processing = true;
    }

    // A shared queue takes the commands of all members. Otherwise this stays null, and ApplyMember
    // makes a queue for each member.
    Queue *current = SharesQueue() ? &simulator->NewQueue(Queue::Order::Series) : nullptr;
    const bool opensGroup = groupsBatches && current->IsRecording();
    if (opensGroup)
        current->commandBatchGroup = simulator->BatchManager().StartGroup();

    do {
        Mechanic &member = *mechanics[state.mechanicIndex];
        // A disabled member counts as passed and never stops the list, whatever its
        // breakIfNoChanges says.
        if (member.isEnabled && !ApplyMember(member, queue, current) && member.breakIfNoChanges)
            state.processing = false;
        else if (simulator->BreakMechanicProcessing())
            // The turn is paused. The next call applies this mechanic again.
            break;
        else if (++state.mechanicIndex < static_cast<int32_t>(mechanics.size()))
            continue;
        else {
            state.mechanicIndex = 0;
            // With three members where only the second changes something, the index reaches 3,
            // goes back to 0, and a looping list makes another pass. A pass without any change is
            // the last.
            state.processing = settings.looping && state.didChangeOnIteration;
            state.didChangeOnIteration = false;
        }
        OnPassEnd();
    } while (state.processing && !simulator->BreakMechanicProcessing());

    // Also done on a pause, so that the commands so far are not held back until the list resumes.
    HandOver(queue, current);
    if (opensGroup)
        simulator->BatchManager().EndGroup();
    // Covers the whole run, including calls before a pause, because the state is reset only when a
    // new run starts.
    return state.didChange;
}

bool MechanicList::ApplyMember(Mechanic &member, Queue &queue, Queue *&current) {
    // Each member gets a new queue. If the previous member changed nothing, its queue is still in `current`, and is
    // dropped here.
    if (!SharesQueue())
        current = &simulator->NewQueue(Queue::Order::Series);
    if (!simulator->Apply(member, *current))
        return false;
    if (!SharesQueue())
        HandOver(queue, current);
    // The commands of the post-process mechanic come after those of the member that led to it.
    if (simulator->ShouldRunPostProcessMechanic()) {
        if (!SharesQueue())
            current = &simulator->NewQueue(Queue::Order::Series);
        simulator->RunPostProcessMechanic(*current);
        if (!SharesQueue())
            HandOver(queue, current);
    }
    // The first flag decides on another pass and is cleared after each full pass. The second is
    // the result of Apply.
    state.didChangeOnIteration = true;
    state.didChange = true;
    return true;
}

void MechanicList::HandOver(Queue &queue, Queue *&current) {
    // An empty queue is not enqueued, so the caller's queue stays empty if the members showed
    // nothing.
    if (current && !current->IsEmpty())
        queue.Enqueue(*current, InSeries);
    current = nullptr;
}

void MechanicList::OnPassEnd() {
    state.loopCount++;
    simulator->ClearProtectedBlockKeys(BreakCadence::OncePerCascade);
    // The count goes on across pauses. Passes up to MAX_LOOPS are accepted, and the next one stops
    // the run. Otherwise a pause between passes is requested only if another pass is due and no
    // pause is in effect.
    if (state.loopCount > MAX_LOOPS)
        StopRunaway();
    else if (state.processing && settings.breakProcessingAfterIteration && !simulator->BreakMechanicProcessing())
        simulator->TryBreakMechanicProcessing(false);
}

void MechanicList::StopRunaway() {
    // Shared by all lists in the process, hence atomic.
    static std::atomic<int32_t> brokenLoopCount = 0;
    // Clones stop in the same way, but without building the message or logging.
    if (!simulator->IsClone()) {
        std::vector<std::string> names;
        for (const Mechanic *member : mechanics)
            names.push_back(member->Name().Text());
        simulator->Services().LogError(
            "MechanicList", "Apply",
            "CRITICAL ERROR: MechanicList " + Name().Text() +
                " encounter what is likely an infinite loop. Most likely a mechanic's Apply() is returning true when "
                "it shouldn't. Over " +
                std::to_string(MAX_LOOPS) + " Loops completed, triggering this. So far, " +
                std::to_string(brokenLoopCount++) +
                " loops have been broken this way. Mechanics in this list are: " + Join(", ", names));
    }
    // Gives the list a full allowance of passes again if it is resumed, since processing is left
    // as it is.
    state.loopCount = 0;
    simulator->TryBreakMechanicProcessing(true);
}

// Runs while the list itself is still being created and has no simulator yet, so the warning goes
// through the map. Null entries are skipped, so a member's index can differ from its place in the
// asset.
void MechanicList::Fill(const std::vector<Ref<MechanicDefinition>> &definitions, MechanicMap &map) {
    for (const Ref<MechanicDefinition> &definition : definitions) {
        if (definition)
            mechanics.push_back(&map.GetOrCreate(*definition));
        else
            map.Services().LogWarning("MechanicList", "Fill", "Null Mechanic Definition");
    }
}

std::unique_ptr<Mechanic> MechanicSwitchListDefinition::CreateMechanic(MechanicMap &mechanics) const {
    // The configuration selects one of the two lists at creation. The members of the other are not
    // created here.
    const bool enableSwitch = mechanics.Configuration()->gameplay.enableInnerMatchListCommandBatch;
    auto list = std::make_unique<MechanicList>(prototype);
    list->Fill(enableSwitch ? switchedDefinitions : definitions, mechanics);
    list->groupsBatches = enableSwitch;
    return list;
}

void MechanicListSettings::Describe(TypeDescription<MechanicListSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&MechanicListSettings::looping, &MechanicListSettings::useSeparateCommandQueues,
                &MechanicListSettings::breakProcessingAfterIteration>();
}
DESCRIBED_TYPE(MechanicListDefinitionOf<MechanicList>, "MatchGame.MechanicListDefinition")

void MechanicSwitchListDefinition::Describe(TypeDescription<MechanicSwitchListDefinition> type) {
    using Self = MechanicSwitchListDefinition;
    // An asset holds both lists, along with one set of settings that applies to whichever is
    // chosen.
    type.Base<MechanicDefinition>().Fields<&Self::definitions, &Self::switchedDefinitions, &Self::prototype>();
}
DESCRIBED_TYPE(MechanicSwitchListDefinition, "MatchGame.MechanicSwitchListDefinition")

}
