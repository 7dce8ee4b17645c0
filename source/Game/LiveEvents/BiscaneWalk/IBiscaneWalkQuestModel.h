#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IBiscaneWalkQuestModel : public virtual Norvex::IQuestModel {
public:
    // As the backend has configured it.
    virtual Dictionary Config() const = 0;
    virtual bool CanShowIntroPopup() = 0;
    // So that it can be walked again.
    virtual void ResetQuest() = 0;
};

}
