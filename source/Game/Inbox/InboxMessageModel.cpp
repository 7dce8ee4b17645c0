/*
 * Supplies the behaviour that message models inherit. ValidateMessage wraps the message and this
 * model in a context for the validators, and OnAccept hands the message to IInboxManager for
 * deletion. Models for the other inbox have to replace OnAccept.
 */
#include "Game/Inbox/InboxMessageModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool AbstractInboxMessageModel::OnAccept(const Message &message, const Callback &callback) {
    ServiceRef<IInboxManager>()->DeleteMessage(message, callback);
    return true;
}

bool AbstractInboxMessageModel::ValidateMessage(const Message &message) const {
    InboxValidatorContext context;
    context.InboxMessage = &message;
    context.Model = this;
    return std::ranges::all_of(validators, [&](const Ref<AssetValidator> &validator) {
        // A validator that knows the inbox context judges the message itself. One without that
        // interface, such as a general check of the player, is asked through IsValid. An empty
        // slot in the list passes, and so does an empty list.
        if (const auto judge = dynamic_cast<IDataValidator<const InboxValidatorContext *> *>(validator.Get()))
            return judge->IsDataValid(&context);
        return !validator || validator->IsValid();
    });
}

// Passes if the player is old enough for the social networks, or if the game has no age gate.
RULE_VALIDATOR(UnderAgeInboxMessageValidator, PlainRule, ) {
    const auto gate = FindService<IAgeGateService>();
    return !gate || gate->UnderAgePermission(AgePermission::SocialNetworks);
}

void AbstractInboxMessageModel::Describe(TypeDescription<AbstractInboxMessageModel> type) {
    type.Base<DataAsset>()
        .Field<&AbstractInboxMessageModel::rowTemplate>("template")
        .Fields<&AbstractInboxMessageModel::inboxMessageType, &AbstractInboxMessageModel::additionalInboxMessageTypes,
                &AbstractInboxMessageModel::sprite, &AbstractInboxMessageModel::validators>();
}
DESCRIBED_TYPE(AbstractInboxMessageModel, "Tarrowby.AbstractInboxMessageModel")

}
