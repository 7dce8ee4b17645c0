/*
 * Gives helper blocks a random lifetime and asks for their removal when it is over. Inspect
 * registers a helper under its block number, Tick reports the time left and collects the expired
 * ones, and OnBlockBreak clears the entry once the block breaks. The set of numbers and the table
 * indexed by them must change together.
 */
#include "SecondEngine/Breaking/HelperMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void HelperMechanic::Describe(TypeDescription<HelperMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&HelperMechanic::helperTrait, &HelperMechanic::suppressBreakerTrait, &HelperMechanic::breakable,
                &HelperMechanic::helperCreated, &HelperMechanic::tryBreakHelper, &HelperMechanic::minLife,
                &HelperMechanic::maxLife>()
        .Mark(Handlers<&HelperMechanic::Inspect>());
}
DESCRIBED_TYPE(HelperMechanic, "PuzzleGame.HelperMechanic")

void HelperMechanic::InitialSetup() {
    lives.Clear();
    livesByNumber.clear();
    blocksToBreak.Clear();
    currentTick = {};
}

void HelperMechanic::Inspect(const Block &block) {
    if (!block.GetTraitBool(helperTrait))
        return;
    const size_t number = size_t(NumberOf(block));
    // A second registration is refused before the break handler is added or the end time is
    // touched.
    if (!lives.Add(int32_t(number)))
        throw DuplicateKeyError("The helper " + ToText(block) + " is registered already");
    block.OnBreak().Add(Delegate(this, &HelperMechanic::OnBlockBreak));
    const Fix64 lifetime = MsToSec(Simulator().Randomizer().CreateInt(minLife, maxLife));
    // The table grows to fit the number: helper 7 needs 8 entries, and unused ones stay empty.
    if (number >= livesByNumber.size())
        livesByNumber.resize(number + 1);
    // The lifetime counts from the latest tick. If that was at 30 seconds, 12500 ms end at 42.5.
    livesByNumber[number] = {block, currentTick.ElapsedTime() + lifetime};
    helperCreated.Invoke(block);
}

void HelperMechanic::OnBlockBreak(const Block &block, Fix64) {
    // The parameter may refer to a handle that is cleared below, so a copy keeps the block usable
    // to the end.
    const Block broken = block;
    broken.OnBreak().Remove(Delegate(this, &HelperMechanic::OnBlockBreak));
    lives.Remove(NumberOf(broken));
    livesByNumber[size_t(NumberOf(broken))] = {};
}

void HelperMechanic::Tick(const PuzzleGame::Tick &tick) {
    const BoardSimulator &simulator = Simulator();
    currentTick = tick;
    for (const int32_t number : lives) {
        const Life life = livesByNumber[size_t(number)];
        const Fix64 remaining = life.end - tick.ElapsedTime();
        life.block.RaiseParameter(helperTrait, BlockParameter(remaining));
        // An expired helper that is locked stays registered and is looked at again in the next
        // tick.
        if (remaining > Fix64() || simulator.IsLocked(life.block) || simulator.IsLocked(life.block.Cell()))
            continue;
        life.block.SetTrait(suppressBreakerTrait, 1);
        life.block.SetTrait(breakable, 1);
        blocksToBreak.Push(life.block);
    }
    // The hits wait until the loop is done, because a break leads to OnBlockBreak, which removes
    // numbers from the list that the loop walks through.
    while (!blocksToBreak.IsEmpty())
        tryBreakHelper.Invoke(blocksToBreak.Pop().Cell());
}

}
