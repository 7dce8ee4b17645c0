#pragma once

#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

#include <memory>

namespace Norvex {
struct PopupConfig;
}

namespace Tarrowby {

class CooldownDefinition;

// The occasion on which a sequence runs; may be none.
using SequenceContext = std::shared_ptr<Norvex::IContext>;

// What the live configuration can change about a candidate.
struct SequencedPopupSettings {
    // Where all four bounds are 0 there is no window; else all four count.
    bool IsInWindow(int32_t session, int32_t round) const;
    static void Describe(TypeDescription<SequencedPopupSettings> type);

    bool enabled = true;
    // The lowest comes first.
    int32_t priority = 0;
    // It shows even when the run has reached its limit.
    bool ignoresLimit = false;
    // It doesn't count towards the limit.
    bool ignoredByLimit = false;
    // It is asked again after it has closed.
    bool repeatable = false;
    // Of the starts of the app today, and of the levels since this one.
    int32_t minSession = 0;
    int32_t maxSession = 0;
    int32_t minRound = 0;
    int32_t maxRound = 0;
};

// One candidate of a sequence. This kind makes a configuration of the class that it names.
class SequencedPopup : public SequencedPopupSettings {
public:
    virtual ~SequencedPopup() = default;

    virtual int32_t Priority() const { return priority; }
    bool IsValid() const { return enabled; }
    virtual bool IsDataValid(const Norvex::IContext *context) { return !Validator || Validator(context); }
    // Also what takes its answer from the validator waits for this first.
    bool HasRested(const Norvex::IContext *context) const;
    void BeginCooldowns() const;
    virtual void OverrideWith(const SequencedPopupSettings &other) { SequencedPopupSettings::operator=(other); }
    // May be none. Only asked when it has been chosen, so some kinds grant their rewards here.
    virtual std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context);
    std::string GetDebugString(std::string_view name) const;

    static void Describe(TypeDescription<SequencedPopup> type);

    // In files "popupConfig".
    const Type *type = nullptr;
    Delegate<bool(const Norvex::IContext *context)> Validator;

protected:
    // Each keeps it away for some time after it was shown.
    std::vector<Ref<CooldownDefinition>> cooldowns;
};

// A candidate as an asset, with its validator. Its name is what the live configuration knows it by.
// ScriptableSequencedPopup<> is any, ScriptableSequencedPopup<T> holds a T.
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

    // The validator, if there is one, and then whether the candidate is enabled.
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
