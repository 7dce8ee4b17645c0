#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// One change of the player's state. The state must get copies of its values, since they belong to the configuration.
struct StateDelta {
    // The id under which the game counts how often the change was applied. Without an id, it is never applied.
    std::string id;
    // How often the change is applied; below 1, at every start.
    int32_t executeCount = 0;
    // A condition on the state; empty for always.
    std::string isValidExpression;
    // The operation at the path `key`: "set", "add" or "append" the value, or "del".
    std::string op;
    std::string key;
    Value value;
    // A list of changes such as ["a.b", 3], in place of op, key and value: see Delta.h.
    List delta = nullptr;

    void FromObject(const Value &source);
};

class StateDeltasConfig final : public Norvex::AbstractConfigRoot {
public:
    Norvex::ConfigMap<StateDelta> Deltas;

    void FromObject(const Value &value) override { Norvex::ConfigReader::Into(value, Deltas); }
    static void Describe(TypeDescription<StateDeltasConfig> type);
};

}
