#pragma once

#include "Engine/Utilities/Validators.h"

namespace Norvex {
class ITimeboxEventModel;
}

namespace Tarrowby {

// A validator that fails for some time after a reset. The popups of a sequence reset their cooldowns when they are
// shown.
class CooldownDefinition : public Norvex::ContextualAssetValidator {
public:
    virtual void Reset() = 0;

    static void Describe(TypeDescription<CooldownDefinition> type);
};

// A cooldown that is saved in the player's state as a timebox, so that it outlasts a restart.
class TimeboxCooldown : public CooldownDefinition {
public:
    bool IsDataValid(const Norvex::IContext *const &context) override;
    void Reset() override;

    static void Describe(TypeDescription<TimeboxCooldown> type);

protected:
    // The data for a new timebox.
    virtual Dictionary TimeboxData() const { return nullptr; }
    // Whether the cooldown is over. Asked only while the timebox is active.
    virtual bool CheckTimebox(const Norvex::ITimeboxEventModel &eventState) const;

private:
    // The id of the timebox.
    std::string timeboxEventType;
    // In seconds.
    int64_t duration = 0;
};

// A reset starts this cooldown only for the current level. On any other level, it counts as over.
class LevelTimeboxCooldown final : public TimeboxCooldown {
public:
    static constexpr std::string_view TIMEBOX_DATA_LEVEL = "level";

    static void Describe(TypeDescription<LevelTimeboxCooldown> type);

protected:
    Dictionary TimeboxData() const override;
    bool CheckTimebox(const Norvex::ITimeboxEventModel &eventState) const override;
};

}
