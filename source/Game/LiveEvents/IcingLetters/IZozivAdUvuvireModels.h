#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A word whose letters the player uncovers.
class IZozivAdUvuvireSubQuestModel : public virtual Norvex::IEventModel {
public:
    virtual bool ShouldShowPopup() = 0;
    virtual std::string Word() const = 0;
    // Of the letter that the last win has opened; -1 for none.
    virtual int32_t RevealCharacterIndex() const = 0;
    virtual bool IsCharacterVisible(int32_t index) const = 0;
};

// A task, as the source of the tickets that it earns.
class IZauTicketHolder {
public:
    virtual ~IZauTicketHolder() = default;
    virtual int32_t ZauTickets() const = 0;
    virtual void SetZauTickets(int32_t tickets) = 0;
};

}
