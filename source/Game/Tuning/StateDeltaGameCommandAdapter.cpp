#include "Game/Tuning/StateDeltaGameCommandAdapter.h"

#include "Game/Player/StateDeltasLog.h"
#include "Game/Player/User.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

using StateData = Kelvane::CommonSdk::Data;

// Returns the sum in the type of the first value, or the first value itself if it isn't a number.
Value SumOfValues(const Value &one, const Value &two) {
    if (one.Is<int64_t>())
        return Convert<int64_t>(one) + Convert<int64_t>(two);
    if (one.Is<double>())
        return Convert<double>(one) + Convert<double>(two);
    if (one.Is<int32_t>())
        return Convert<int32_t>(one) + Convert<int32_t>(two);
    if (one.Is<float>())
        return Convert<float>(one) + Convert<float>(two);
    if (one.Is<int16_t>())
        return Convert<int16_t>(one) + Convert<int16_t>(two);
    return one;
}

template <typename Step>
bool Succeeds(Step step) {
    try {
        step();
        return true;
    } catch (const Error &) {
        return false;
    }
}

// Changes the state, and returns whether the delta counts as applied. Its lists and dictionaries are copied, not
// shared.
bool ApplyStateDelta(const StateDelta &delta, const Dictionary &state) {
    if (delta.delta)
        return Succeeds([&] { StateData::ApplyDeltaInPlace(state, StateData::Clone(delta.delta)); });
    if (delta.op == "del") {
        StateData::Del(state, delta.key);
        return true;
    }
    if (delta.value.IsNull())
        return false;
    if (delta.op == "set") {
        StateData::Set(state, delta.key, delta.value.Clone());
        return true;
    }
    if (delta.op == "add") {
        // Adds to the value, or sets it if there is none: the wallet has no number yet for what the player has never
        // had.
        Succeeds([&] {
            const Value present = StateData::Opt<Value>(state, delta.key, nullptr);
            StateData::Set(state, delta.key,
                           present.IsNull() ? delta.value.Clone() : SumOfValues(present, delta.value));
        });
        return true;
    }
    return delta.op == "append" && Succeeds([&] {
               const Value current = StateData::Get<Value>(state, delta.key);
               if (!current.IsList() || !delta.value.IsList())
                   return;
               for (const Value &item : delta.value.AsList())
                   current.AsList().Add(item.Clone());
           });
}

}

Dictionary StateDeltaGameCommandAdapter::State() { return Services::Client()->State(); }

bool StateDeltaGameCommandAdapter::Check() {
    deltas.clear();
    if (const auto *config = Services::Config()->Get<StateDeltasConfig>()) {
        for (const auto &[name, delta] : config->Deltas) {
            if (IsValid(delta))
                deltas.push_back(delta);
        }
    }
    return !deltas.empty();
}

// Valid only if the expression gives the boolean true. The number 1 doesn't count as true here.
bool StateDeltaGameCommandAdapter::IsValid(const StateDelta &delta) {
    if (delta.isValidExpression.empty())
        return true;
    const Value result = gs::expr::ExpressionEvaluator(std::string_view(delta.isValidExpression)).evaluate(State());
    return result.Is<bool>() && Convert<bool>(result);
}

void StateDeltaGameCommandAdapter::ProcessCommands() {
    for (const StateDelta &delta : deltas)
        Execute(delta);
}

void StateDeltaGameCommandAdapter::Execute(const StateDelta &delta) {
    StateDeltasLog &log = *ServiceRef<User>()->GetComponent<StateDeltasLog>();
    if (delta.id.empty() || (delta.executeCount >= 1 && log[delta.id] >= delta.executeCount))
        return;
    if (!ApplyStateDelta(delta, State()))
        return;
    // Announces the change, since the wallet and others would otherwise write back what they had read before.
    gs::GS::GetInjector()->GetService<gs::state::StateManager>().AnnounceChange();
    log.SetCount(delta.id, log[delta.id] + 1);
    Services::Client()->Update();
}

void StateDeltaBootable::Initialize() {
    const auto *commands = Services::Container().ResolveOpt<IGameCommandManager>();
    auto *adapter = commands ? commands->GetAdapter<StateDeltaGameCommandAdapter>() : nullptr;
    try {
        if (adapter && adapter->Check())
            adapter->ProcessCommands();
    } catch (const Error &error) {
        Services::GetLogger<StateDeltaBootable>().Error("A state delta has failed: {0}", error.what());
    }
}

void StateDeltaGameCommandAdapter::Describe(TypeDescription<StateDeltaGameCommandAdapter> type) {
    type.Base<AbstractGameCommandAdapter>();
}
void StateDeltaBootable::Describe(TypeDescription<StateDeltaBootable> type) { type.Base<AbstractBootableObject>(); }
DESCRIBED_TYPE(StateDeltaGameCommandAdapter, "Tarrowby.StateDeltaGameCommandAdapter")
DESCRIBED_TYPE(StateDeltaBootable, "Tarrowby.StateDeltaBootable")

}
