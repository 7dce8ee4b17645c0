/*
 * Turns the event found by a validator into a popup candidate for a sequence. The asset hands the
 * validator over once the app is initialised; from then on validity, priority and popup config are
 * all worked out from the event that the validator currently reports. The second kind of candidate
 * builds on the first and only marks its config as opened automatically.
 */
#include "Game/LiveEvents/SequencedEventPopups.h"

#include "Game/LiveEvents/EventValidators.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Priority.h"

namespace Tarrowby {

using namespace Norvex;

void ValidatedEventPopupData::SetValidator(AssetValidator *given) {
    // A validator of the wrong kind, or none, is stored as null and logged as an error. The
    // candidate then finds no event and is never valid.
    validator = dynamic_cast<ScriptableValidatedEventValidator *>(given);
    if (ILogProvider *log = validator ? nullptr : Services::GetLogger<ValidatedEventPopupData>().Error())
        log->Log("Validator is not ScriptableValidatedEventValidator.");
}

// Asks the validator afresh on each call, so the answer can change between two calls.
IEventModel *ValidatedEventPopupData::ValidatedEventModel() const {
    return validator ? validator->ValidatedEventModel() : nullptr;
}

int32_t ValidatedEventPopupData::Priority() const {
    // The cast also gives null when there is no event, and then the candidate's own priority
    // counts.
    const auto ranked = dynamic_cast<const IPriority *>(ValidatedEventModel());
    return ranked ? ranked->PopupPriority() : priority;
}

bool ValidatedEventPopupData::IsDataValid(const IContext *) { return enabled && ValidatedEventModel(); }

std::shared_ptr<PopupConfig> ValidatedEventPopupData::CreatePopupConfig(const SequenceContext &) {
    const IEventModel *model = ValidatedEventModel();
    // Checked again although IsDataValid has looked already, because the event may be gone by now.
    return model ? eventPopupConfig->InstanceFor(model->Id()) : nullptr;
}

std::shared_ptr<PopupConfig> AutoPopupLogEventPopupData::CreatePopupConfig(const SequenceContext &context) {
    const std::shared_ptr<PopupConfig> config = ValidatedEventPopupData::CreatePopupConfig(context);
    // A null config, or one of a kind that doesn't log this, passes through unchanged.
    if (const auto logged = dynamic_cast<IAutoPopupLogPopupConfig *>(config.get()))
        logged->SetIsAutoPopup(true);
    return config;
}

void ValidatedEventPopupData::Describe(TypeDescription<ValidatedEventPopupData> type) {
    type.Base<SequencedPopup>().Field<&ValidatedEventPopupData::eventPopupConfig>("eventPopupConfig");
}
DESCRIBED_TYPE(ValidatedEventPopupData, "Tarrowby.ValidatedEventPopupData")

void AutoPopupLogEventPopupData::Describe(TypeDescription<AutoPopupLogEventPopupData> type) {
    type.Base<ValidatedEventPopupData>();
}
DESCRIBED_TYPE(AutoPopupLogEventPopupData, "Tarrowby.AutoPopupLogEventPopupData")

// Hands its validator to its candidate when the app is initialised.
template <typename T>
class SequencedEventPopupAsset final : public ScriptableSequencedPopup<T> {
public:
    static void Describe(TypeDescription<SequencedEventPopupAsset> type) {
        type.template Base<ScriptableSequencedPopup<T>>();
    }

protected:
    void OnEnabled() override {
        RootProjectContext::OnAppInitialized().Add(
            {this, [this] { this->Data().SetValidator(this->validator.Get()); }});
    }
};
DESCRIBED_TYPE(SequencedEventPopupAsset<ValidatedEventPopupData>, "Tarrowby.ScriptableSequencedValidatedEventPopup")
DESCRIBED_TYPE(SequencedEventPopupAsset<AutoPopupLogEventPopupData>,
               "Tarrowby.ScriptableSequencedAutoPopupLogEventPopup")

}
