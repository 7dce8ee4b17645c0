#pragma once

#include "Game/Player/Records/Inbox.h"

#include "Engine/Utilities/Future.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

// An older version of the inbox's list, which can only accept gifts from administrators.
namespace Tarrowby {

class InboxMessageFactory;

// A row of the list.
class InboxMessage final : public Component {
public:
    struct InboxMessageDefinition {
        std::string key;
        WeakReference templateWeakReference;
        // Null until it has been loaded.
        Ref<InboxMessage> Template;

        static void Describe(TypeDescription<InboxMessageDefinition> type);
    };

    // The only type of message that Accept can process: a gift of coins or hearts.
    static constexpr std::string_view ADMIN_GIFT = "adminGift";

    // Shows the message. acceptCallback is called once the message was accepted, and the backend has answered to its
    // deletion.
    void Initialize(const Message &incomingMessage, Action acceptCallback);
    // Accepts the message. Returns false if the row and its message stay.
    bool Accept();
    void AcceptViaUI() { Accept(); }

    const InboxMessageDefinition *Definition() const { return definition; }
    void SetDefinition(const InboxMessageDefinition *newDefinition) { definition = newDefinition; }

    static void Describe(TypeDescription<InboxMessage> type);

private:
    void ProcessAdminGift();

    Ref<Label> messageText;

    Message message;
    Action onAccept;
    std::map<std::string, std::vector<Action>, std::less<>> processors;
    bool isOpened = false;
    const InboxMessageDefinition *definition = nullptr;
};

class InboxViewer final : public Component {
public:
    void AcceptAll();

    static void Describe(TypeDescription<InboxViewer> type);

protected:
    void OnStart() override;

private:
    void ShowCount() const;

    Ref<InboxMessage> inboxMessageTemplate;
    Ref<Transform> inboxMessageParentTransform;
    int32_t maxMessages = 0;
    Ref<Label> maxMessageDisplayText;

    std::map<std::string, Ref<InboxMessage>> rows;
};

class IInboxMessageFactory {
public:
    using TemplateCallback = Delegate<void(const Ref<InboxMessage> &row)>;

    virtual ~IInboxMessageFactory() = default;
    virtual InboxMessage::InboxMessageDefinition *FindDefinition(std::string_view key) = 0;
    // Both call back with null for an unknown key.
    virtual void GetTemplate(const std::string &key, TemplateCallback callback) = 0;
    virtual void Instantiate(const std::string &key, TemplateCallback callback, Transform *parent) = 0;
};

// Loads the rows of each kind of message when they are first needed.
class InboxMessageFactory final : public DataAsset, public IInboxMessageFactory {
public:
    using InboxMessageDefinition = InboxMessage::InboxMessageDefinition;

    InboxMessageDefinition *FindDefinition(std::string_view key) override;
    void GetTemplate(const std::string &key, TemplateCallback callback) override;
    void Instantiate(const std::string &key, TemplateCallback callback, Transform *parent) override;

    static void Describe(TypeDescription<InboxMessageFactory> type);

private:
    std::vector<InboxMessageDefinition> inboxMessageDefinitions;
};

}
