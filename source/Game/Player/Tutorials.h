#pragma once

#include "Engine/State/IUserStateService.h"
#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// Which tutorials the player has been through. It is part of his state, so it follows him to other devices.
class Tutorials final : public Norvex::StateDictionaryWrapper, public Norvex::ITutorials {
public:
    Tutorials() : StateDictionaryWrapper({"tutorials"}) {}

    bool HasCompleted(const std::string &name) const override { return GetOrSetDefault<bool>(name, false); }
    void MarkCompleted(const std::string &name) override { Set(name, true); }
    void ResetCompletion(const std::string &name) override { Set(name, false); }
    void Reset() override { ClearDictionary(); }
};

}
