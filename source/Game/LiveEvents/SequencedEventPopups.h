#pragma once

#include "Game/LiveEvents/EventPopupConfig.h"
#include "Game/UI/Sequences/SequencedPopup.h"

namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

class ScriptableValidatedEventValidator;

// A candidate of a sequence that shows the popup of the event which its validator finds. Where that event has a
// priority for its popups, it counts in place of the candidate's.
class ValidatedEventPopupData : public SequencedPopup {
public:
    // It is not valid until it has been given one, of the right kind.
    void SetValidator(Norvex::AssetValidator *given);

    int32_t Priority() const override;
    bool IsDataValid(const Norvex::IContext *context) override;
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context) override;

    static void Describe(TypeDescription<ValidatedEventPopupData> type);

private:
    Norvex::IEventModel *ValidatedEventModel() const;

    Ref<ScriptableEventPopupConfig<>> eventPopupConfig;
    Ref<ScriptableValidatedEventValidator> validator;
};

// Its popup also reports that it came by itself.
class AutoPopupLogEventPopupData final : public ValidatedEventPopupData {
public:
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &context) override;

    static void Describe(TypeDescription<AutoPopupLogEventPopupData> type);
};

}
