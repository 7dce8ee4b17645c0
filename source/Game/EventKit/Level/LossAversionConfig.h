#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

namespace Tarrowby {

// The reminder of what a player who gives up would lose in a live event.
class LossAversionConfig {
public:
    bool Enabled = false;
    // Only when he is asked whether he is sure.
    bool RusRequired = true;
    bool BackButtonEnabled = false;

    // The first of the list has the highest, and one that is not in it -1.
    int32_t GetPriority(std::string_view lossAversionId) const;

    void FromObject(const Value &value);

private:
    Norvex::ConfigMap<int32_t> priorities;
};

}
