#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

namespace Tarrowby {

// The reminder of what a player who gives up would lose in a live event.
class LossAversionConfig {
public:
    bool Enabled = false;
    // Whether the reminder only comes when the player is asked whether he is sure.
    bool RusRequired = true;
    bool BackButtonEnabled = false;

    // The first id in the configured list has the highest priority. -1 for an id that is not listed.
    int32_t GetPriority(std::string_view lossAversionId) const;

    void FromObject(const Value &value);

private:
    Norvex::ConfigMap<int32_t> priorities;
};

}
