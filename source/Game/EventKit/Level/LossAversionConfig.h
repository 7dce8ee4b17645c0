#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

namespace Tarrowby {

// The settings of a reminder of what the player would lose in a live event. It comes when he wants to give up a level.
class LossAversionConfig {
public:
    bool Enabled = false;
    // Whether the reminder only comes after the question "Are you sure?".
    bool RusRequired = true;
    bool BackButtonEnabled = false;

    // Returns a greater number for an id that stands earlier in the configured list, and -1 for one that is not listed.
    int32_t GetPriority(std::string_view lossAversionId) const;

    void FromObject(const Value &value);

private:
    Norvex::ConfigMap<int32_t> priorities;
};

}
