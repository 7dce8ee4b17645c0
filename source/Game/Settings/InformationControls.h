#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

namespace Hostside {
class Label;
}

// What the settings tell of the player and the app, and the pages that they open.
namespace Tarrowby {

// --- Identifiers. A click on the button beside one copies it. ---

class IdentifierLabel : public Component {
public:
    void CopyToClipboard() const;

    static void Describe(TypeDescription<IdentifierLabel> type);

protected:
    // "null" or empty if it isn't known.
    virtual std::string Identifier() const = 0;
    virtual std::string Prefix() const = 0;
    void Update();

private:
    Ref<Label> textMesh;
};

// Shows the id of the player's account.
class PlayerIDUpdater final : public IdentifierLabel {
public:
    static void Describe(TypeDescription<PlayerIDUpdater> type);

protected:
    void OnCreated() override;
    std::string Identifier() const override;
    std::string Prefix() const override;
};

// Shows the id that the game services have given this device.
class ClientIDUpdater final : public IdentifierLabel {
public:
    static void Describe(TypeDescription<ClientIDUpdater> type);

protected:
    void OnCreated() override;
    std::string Identifier() const override;
    std::string Prefix() const override;

private:
    void OnClientIdChange();
};

// Shows the player's id in the social network. Hidden while there is none.
class BaseFacebookIDUpdater : public IdentifierLabel {
public:
    static void Describe(TypeDescription<BaseFacebookIDUpdater> type);

protected:
    void OnCreated() override;
    std::string Identifier() const override;
    std::string Prefix() const override { return "FB: "; }

private:
    void UpdateRow();
};
class FacebookIDUpdater final : public BaseFacebookIDUpdater {
public:
    static void Describe(TypeDescription<FacebookIDUpdater> type);
};

class VersionNumberUpdater final : public Component {
public:
    static void Describe(TypeDescription<VersionNumberUpdater> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> textMesh;
};

// --- Other buttons ---

// Opens the choices about tracking. Shown only where the law demands them.
class CMPButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<CMPButton> type);

protected:
    void OnCreated() override;
};

// Opens the page for deleting the account. Shown only on phones whose store demands it.
class GDPRButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<GDPRButton> type);

protected:
    void OnCreated() override;
};

class PrivacyPolicyButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<PrivacyPolicyButton> type);
};

class SettingsMoreButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<SettingsMoreButton> type);
};

// Restores earlier purchases. Shown only on phones whose store demands such a button.
class RestorePurchasesComponent final : public Norvex::AbstractBindableComponent {
public:
    void RestorePurchases();

    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<RestorePurchasesComponent> type);

protected:
    void OnCreated() override;
};

// Opens the help desk, which is told who is asking. Children get an address for their parents instead.
class SupportComponent final : public Norvex::AbstractBindableComponent {
public:
    void OnSupportButtonPressed();
    void OpenSupport();

    void Bind() override {}
    void Unbind() override {}

    static void Describe(TypeDescription<SupportComponent> type);

private:
    static Dictionary IssueFields();
    static void LogStateSnapshot();
};

}
