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
    // "null" where it is not known.
    virtual std::string Identifier() const = 0;
    virtual std::string Prefix() const = 0;
    void Update();

private:
    Ref<Label> textMesh;
};

// The player's account.
class PlayerIDUpdater final : public IdentifierLabel {
public:
    static void Describe(TypeDescription<PlayerIDUpdater> type);

protected:
    void OnCreated() override;
    std::string Identifier() const override;
    std::string Prefix() const override;
};

// What the game services call this device.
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

// Shown only to players who have connected.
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

// --- Pages ---

// The choices about tracking, where the law demands them.
class CMPButton final : public Component {
public:
    void OnClicked();

    static void Describe(TypeDescription<CMPButton> type);

protected:
    void OnCreated() override;
};

// The page on which an account is deleted, where the phone's store demands one.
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

// For phones whose store demands a way to get purchases back.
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
