#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

namespace Tarrowby {

// The settings of the reminder that tells a player who wants to give up what he would lose in a live event.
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
