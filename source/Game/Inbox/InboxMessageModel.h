#pragma once

#include "Game/Inbox/IInboxManager.h"
#include "Game/Player/Records/Inbox.h"

#include "Engine/Utilities/Validators.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

class AbstractInboxMessageModel;

struct InboxUtilities {
    static constexpr std::string_view FROM_ADMIN_ID = "admin";

    // Whether the message comes from the game's administrators, not from a player.
    static bool FromAdmin(const Message *message) { return message && message->fromId == FROM_ADMIN_ID; }
    // Shows the presents from the accepted messages, which then fly to their counters.
    static void ShowPresents();
};

// What the inbox's validators check. Message and model may be null.
struct InboxValidatorContext : Norvex::GenericContext {
    const Message *InboxMessage = nullptr;
    const AbstractInboxMessageModel *Model = nullptr;
};
using InboxMessageValidator = Norvex::TypedContextualAssetValidator<const InboxValidatorContext *>;

// Stands for one kind of message in the inboxes of InboxManager and InboxV3Manager: how its row looks, and what happens
// when the player accepts it. A message that no model serves, or that a validator refuses, is deleted unseen.
//
// Players can send messages of any type. So a model that grants what only administrators may give needs the
// FromAdminValidator.
class AbstractInboxMessageModel : public DataAsset {
public:
    using Callback = IInboxManager::Callback;

    const std::string &InboxMessageType() const { return inboxMessageType; }
    // Further types of messages that the model serves. Unset if the asset lacks the list, which is reported as an
    // error.
    const std::optional<std::vector<std::string>> &AdditionalInboxMessageTypes() const {
        return additionalInboxMessageTypes;
    }
    // The template of the row, which has a SocialPanelMessageBox.
    SceneObject *Template() const { return rowTemplate.Get(); }

    virtual Sprite *IconSprite() const { return sprite.Get(); }
    // How much the message brings, as the player reads it; empty for a single item.
    virtual std::string Amount(const Message &) const { return {}; }
    // Accepts the message. Returns false if the message stays in the inbox. Otherwise it will be deleted, and the
    // callback learns whether that succeeded.
    virtual bool OnAccept(const Message &message, const Callback &callback);
    virtual bool ValidateMessage(const Message &message) const;

    static void Describe(TypeDescription<AbstractInboxMessageModel> type);

private:
    Ref<SceneObject> rowTemplate;
    std::string inboxMessageType;
    std::optional<std::vector<std::string>> additionalInboxMessageTypes;
    Ref<Sprite> sprite;
    std::vector<Ref<Norvex::AssetValidator>> validators;
};

// The models, by the type that they serve.
using InboxMessageModels = std::map<std::string, Ref<AbstractInboxMessageModel>, std::less<>>;

}
