/*
 * Decides whether a message meets a condition, such as having a certain data field or bringing a
 * certain kind of booster. The checks get an InboxValidatorContext with the message and its model.
 * Those about data read it through FieldOfMessage, while the booster checks ask the model for the
 * message's reward key and leave the verdict on it to a subclass.
 */
#include "Game/Inbox/InboxMessageModels.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Boosters.h"
#include "Game/UI/Validators/ValidatorRules.h"

namespace Tarrowby {

using namespace Norvex;

template <typename Self>
using InboxRule = DataRule<Self, InboxMessageValidator, const InboxValidatorContext>;

// Nullopt if there is no message, or it has no such field.
static std::optional<Value> FieldOfMessage(const InboxValidatorContext &context, std::string_view key) {
    // Without a message, data is null and the lookup is skipped. The Value is copied into the
    // result, because field points into data, which ends with this function.
    const Dictionary data = context.InboxMessage ? context.InboxMessage->GenericData : Dictionary(nullptr);
    const Value *field = data ? data.Find(key) : nullptr;
    return field ? std::optional(*field) : std::nullopt;
}

class DataFieldValidator final : public InboxMessageValidator {
public:
    bool IsDataValid(const InboxValidatorContext *const &context) override {
        // Tests that the field is there, not what it holds, so a field with the value 0 or false
        // counts as valid. An empty dataKey makes the check fail.
        return context && !dataKey.empty() && FieldOfMessage(*context, dataKey);
    }

    static void Describe(TypeDescription<DataFieldValidator> type) {
        type.Base<InboxMessageValidator>().Fields<&DataFieldValidator::dataKey>();
    }

private:
    std::string dataKey;
};
DESCRIBED_TYPE(DataFieldValidator, "Tarrowby.DataFieldValidator")

RULE_VALIDATOR(FromAdminValidator, InboxRule, const InboxValidatorContext &context) {
    return InboxUtilities::FromAdmin(context.InboxMessage);
}

RULE_VALIDATOR(AvatarWearableValidator, InboxRule, const InboxValidatorContext &context) {
    const std::optional<Value> wearable = FieldOfMessage(context, "wearable");
    const auto pets = FindService<IPetAvatarManager>();
    const IWardrobeModule *wardrobe = pets ? pets->GetModule<IWardrobeModule>() : nullptr;
    // The order matters: the field must be known to be text before it is converted, and the
    // wardrobe must exist before it is asked. A missing pet service or wardrobe module makes the
    // wearable invalid.
    return wearable && wearable->IsText() && wardrobe && wardrobe->IsValidWearable(Convert<std::string>(*wearable));
}

// Base class for checking that a message brings a booster of a certain kind.
class BoosterValidator : public InboxMessageValidator {
public:
    bool IsDataValid(const InboxValidatorContext *const &context) override {
        const auto model = context ? dynamic_cast<const RewardInboxMessageModel *>(context->Model) : nullptr;
        // A model of another class than RewardInboxMessageModel fails the check. A message without
        // a reward key reaches IsValidBooster as an empty name. The name is a temporary, so an
        // override must not keep the view.
        return model && context->InboxMessage &&
               IsValidBooster(model->GetRewardKey(*context->InboxMessage).value_or(""));
    }

protected:
    virtual bool IsValidBooster(std::string_view boosterName) const = 0;
};

class InGameBoosterValidator final : public BoosterValidator {
public:
    bool IsValidBooster(std::string_view boosterName) const override { return Boosters::IsInGameBooster(boosterName); }

    // Names InboxMessageValidator as the base, because BoosterValidator declares no description of
    // its own.
    static void Describe(TypeDescription<InGameBoosterValidator> type) { type.Base<InboxMessageValidator>(); }
};
DESCRIBED_TYPE(InGameBoosterValidator, "Tarrowby.InGameBoosterValidator")

class PreGameBoosterValidator final : public BoosterValidator {
public:
    bool IsValidBooster(std::string_view boosterName) const override { return Boosters::IsPreGameBooster(boosterName); }

    static void Describe(TypeDescription<PreGameBoosterValidator> type) { type.Base<InboxMessageValidator>(); }
};
DESCRIBED_TYPE(PreGameBoosterValidator, "Tarrowby.PreGameBoosterValidator")

}
