#pragma once

#include "Engine/LiveEvents/Pvp/PVPRecords.h"
#include "Engine/Utilities/Validators.h"

// Designers' conditions for competitions. IsValid() without arguments judges the case that there is no event.
namespace Norvex {

// Decides whether an event gets a model.
class AbstractPvpCreateModelValidator : public AssetValidator {
public:
    virtual bool IsValid(const std::string &eventId, const IPVPEvent *pvpEvent) = 0;
    bool IsValid() override { return IsValid({}, nullptr); }

    static void Describe(TypeDescription<AbstractPvpCreateModelValidator> type);
};

// Decides whether PVPController may request the player's group in an event. By this request the player joins the event.
class AbstractPVPCheckGroupValidator : public AssetValidator {
public:
    // The class of models whose events this validator judges.
    const Type *EventType() const { return eventType; }
    virtual bool IsValid(const std::string &eventId, const IPVPEvent *pvpEvent, bool hasGroup) = 0;
    bool IsValid() override { return IsValid({}, nullptr, false); }

    static void Describe(TypeDescription<AbstractPVPCheckGroupValidator> type);

private:
    const Type *eventType = nullptr;
};

}
