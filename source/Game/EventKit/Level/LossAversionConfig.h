#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

namespace Tarrowby {

// The settings of the reminder that tells a player who wants to give up what he would lose in a live event.
class LossAversionConfig {
public:
    bool Enabled = false;
    // Whether the reminder only comes when the player is asked if he really wants to give up.
    bool RusRequired = true;
    bool BackButtonEnabled = false;

    // The first id in the configured list has the highest priority. -1 for an id that is not listed.
    int32_t GetPriority(std::string_view lossAversionId) const;

    void FromObject(const Value &value);

private:
    Norvex::ConfigMap<int32_t> priorities;
};

}
