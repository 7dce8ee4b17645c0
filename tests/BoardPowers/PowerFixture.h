#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/PowerManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <gmock/gmock.h>

namespace BoardPowers {

using Norvex::Services;

// Logs its start and its end. Completes at once, or when the test calls Finish.
struct NoteActionDefinition final : PowerActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<NoteActionDefinition> type) { type.Base<PowerActionDefinition>(); }

    bool waits = false;
    std::vector<std::string> *notes = nullptr;
    Action onStart;
    // The action that was created last.
    mutable Ref<class NoteAction> action;
};
class NoteAction final : public PowerActionOf<NoteActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;
    void Finish() { Complete(); }

protected:
    void Start() override {
        definition.notes->push_back(Name());
        definition.onStart();
        if (!definition.waits)
            Complete();
    }
    void Stop() override {
        if (definition.waits)
            definition.notes->push_back("-" + Name());
    }
};
inline std::unique_ptr<IPowerAction> NoteActionDefinition::CreatePowerAction() const {
    auto created = std::make_unique<NoteAction>(*this);
    action = created.get();
    return created;
}

// Runs trees of actions in a power. The board may be null.
struct PowerTree {
    PowerTree() {
        Services::Container().BindInstance(std::make_shared<Norvex::LoggingService>());
        Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
        supply->powerDefinition = power.get();
        supply->key = power.get();
        definition->supplyDefinitions = {supply.get()};
    }

    template <std::derived_from<DataAsset> T>
    T &Make(std::string name) {
        Owned<T> asset = CreateAsset<T>(std::move(name));
        T &result = *asset;
        assets.emplace_back(asset.release());
        return result;
    }
    NoteActionDefinition &Note(std::string name, bool waits = false) {
        auto &note = Make<NoteActionDefinition>(std::move(name));
        note.waits = waits;
        note.notes = &notes;
        return note;
    }
    template <typename List>
    List &ListOf(std::initializer_list<PowerActionDefinition *> actions) {
        auto &list = Make<List>("List");
        list.actions.assign(actions.begin(), actions.end());
        return list;
    }
    template <typename Loop>
    Loop &LoopOver(PowerActionDefinition &body, int32_t count = 0) {
        auto &loop = Make<Loop>("Loop");
        loop.action = &body;
        loop.loopCount = count;
        return loop;
    }
    // Runs the tree, and returns the log so far; a dot at the end says that the power has ended.
    std::string Run(PowerActionDefinition &action) {
        power->action = &action;
        if (!manager)
            manager = definition->Create();
        manager->DeactivateActivePowers();
        notes.clear();
        manager->ActivateUsablePowers(board);
        return TakeNotes();
    }
    std::string TakeNotes() {
        const bool isOver = manager->ActivePowers().empty();
        return Join(" ", std::exchange(notes, {})) + (isOver ? "." : "");
    }
    template <typename Module>
    Module &ModuleOfPower() {
        return *manager->ActivePowers().at(0)->Modules().GetModule<Module>();
    }

    std::shared_ptr<IPowersBoardCommunicator> board;
    std::vector<std::string> notes;
    std::vector<Owned<DataAsset>> assets;
    const Owned<PowerDefinition> power = CreateAsset<PowerDefinition>("Power");
    const Owned<InfiniteSupplyDefinition> supply = CreateAsset<InfiniteSupplyDefinition>("Supply");
    const Owned<PowerManagerDefinition> definition = CreateAsset<PowerManagerDefinition>("Manager");
    std::shared_ptr<IPowerManager> manager;
};
struct PowerTest : testing::Test, PowerTree {
    using PowerTree::Run;
};

}
