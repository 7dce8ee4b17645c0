#pragma once

#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

class CooldownDefinition;

// The occasion on which a sequence runs; may be null.
using SequenceContext = std::shared_ptr<Norvex::IContext>;

// What the live configuration can change about a popup in a sequence.
struct SequencedPopupSettings {
    // Whether the session and the round are within the bounds below. Always true if all four bounds are 0.
    bool IsInWindow(int32_t session, int32_t round) const;
    static void Describe(TypeDescription<SequencedPopupSettings> type);

    bool enabled = true;
    // Popups with the lowest number are shown first.
    int32_t priority = 0;
    // Whether the popup is shown even if its sequence has already shown as many popups as it may.
    bool ignoresLimit = false;
    // Whether the sequence shows the popup without counting it.
    bool ignoredByLimit = false;
    // Whether the popup is checked again after it has closed, and may be shown once more.
    bool repeatable = false;
    // Bounds for how often the app was started today (session), and for how many levels were loaded since the last
    // start (round).
    int32_t minSession = 0;
    int32_t maxSession = 0;
    int32_t minRound = 0;
    int32_t maxRound = 0;
};

// A popup in a sequence, with the validator and the cooldowns that may hold it back.
class SequencedPopup : public SequencedPopupSettings {
public:
    virtual ~SequencedPopup() = default;

    virtual int32_t Priority() const { return priority; }
    bool IsValid() const { return enabled; }
    virtual bool IsDataValid(const Norvex::IContext *context) { return !Validator || Validator(context); }
    // Whether all cooldowns are over. Checked before IsDataValid.
    bool HasRested(const Norvex::IContext *context) const;
    void BeginCooldowns() const;
    virtual void OverrideWith(const SequencedPopupSettings &other) { SequencedPopupSettings::operator=(other); }
    // May return null. Only called when the popup is about to be shown, so some subclasses grant their rewards here.
    // With explainsPoints or precedesLetters, also called to find out whether the popup is due.
    virtual std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context);
    std::string GetDebugString(std::string_view name) const;

    static void Describe(TypeDescription<SequencedPopup> type);

    // The class of the popup's configuration. In files, this field is called "popupConfig".
    const Type *type = nullptr;
    Delegate<bool(const Norvex::IContext *context)> Validator;
    // Whether the popup tells the rules of an event in which each win brings points. While it is due after a level, no
    // video and no letter is offered. With ignoresLimit, it may exceed the limit, but never comes after three others of
    // the sequence.
    bool explainsPoints = false;
    // Whether the letters of campaigns wait for the end of the sequence while the popup is due.
    bool precedesLetters = false;

protected:
    // Each cooldown keeps the popup from being shown again for some time.
    std::vector<Ref<CooldownDefinition>> cooldowns;
};

// A popup in a sequence as an asset, with a validator. The live configuration refers to the popup by the asset's name.
// ScriptableSequencedPopup<> is the common base class; ScriptableSequencedPopup<T> holds a T.
//
//     { "type": "BaseScriptableSequencedPopup", "validator": "#isDue",
//       "data": { "popupConfig": "Tarrowby.ClockIssuePopupConfig", "priority": 10 } }
template <typename T = void>
class ScriptableSequencedPopup;

template <>
class ScriptableSequencedPopup<> : public Norvex::AssetValidator,
                                   public Norvex::IDataValidator<const Norvex::IContext *> {
public:
    virtual SequencedPopup &UntypedPopup() = 0;

    // Whether the popup is enabled, and the validator accepts it if there is one.
    bool IsValid() override;
    bool IsDataValid(const Norvex::IContext *const &context) override;
    std::string GetDebugString() { return UntypedPopup().GetDebugString(Name()); }

    static void Describe(TypeDescription<ScriptableSequencedPopup> type);

protected:
    Ref<Norvex::AssetValidator> validator;
};

template <typename T>
class ScriptableSequencedPopup : public ScriptableSequencedPopup<> {
public:
    using PopupData = T;

    SequencedPopup &UntypedPopup() override { return data; }
    T &Data() { return data; }

    static void Describe(TypeDescription<ScriptableSequencedPopup> type) {
        type.template Base<ScriptableSequencedPopup<>>().template Field<&ScriptableSequencedPopup::data>("data");
    }

private:
    T data;
};

using BaseScriptableSequencedPopup = ScriptableSequencedPopup<SequencedPopup>;

}
