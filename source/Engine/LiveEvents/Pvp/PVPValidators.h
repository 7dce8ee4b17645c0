#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Engine/Utilities/Validators.h"

// Designers' conditions for competitions. Where nothing is at hand, they judge that: no event.
namespace Norvex {

// Whether an event gets a model.
class AbstractPvpCreateModelValidator : public AssetValidator {
public:
    virtual bool IsValid(const std::string &eventId, const IPVPEvent *pvpEvent) = 0;
    bool IsValid() override { return IsValid({}, nullptr); }

    static void Describe(TypeDescription<AbstractPvpCreateModelValidator> type);
};

// Whether the controller may ask for the group of an event, which lets the player in.
class AbstractPVPCheckGroupValidator : public AssetValidator {
public:
    // The class of models whose events it judges.
    const Type *EventType() const { return eventType; }
    virtual bool IsValid(const std::string &eventId, const IPVPEvent *pvpEvent, bool hasGroup) = 0;
    bool IsValid() override { return IsValid({}, nullptr, false); }

    static void Describe(TypeDescription<AbstractPVPCheckGroupValidator> type);

private:
    const Type *eventType = nullptr;
};

}
