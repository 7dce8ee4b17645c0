#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A word whose letters the player uncovers.
class IZozivAdUvuvireSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShouldShowPopup() = 0;
    virtual std::string Word() const = 0;
    // The index of the letter that the last win has uncovered, or -1.
    virtual int32_t RevealCharacterIndex() const = 0;
    virtual bool IsCharacterVisible(int32_t index) const = 0;
};

// A task that counts the tickets which it has earned.
class IZauTicketHolder {
public:
    virtual ~IZauTicketHolder() = default;
    virtual int32_t ZauTickets() const = 0;
    virtual void SetZauTickets(int32_t tickets) = 0;
};

}
