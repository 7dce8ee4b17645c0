#pragma once

#include "Engine/LiveEvents/ModelKind.h"
#include "Engine/Services/Configuration/ConfigRoot.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class IWelcomeFeaturedLayout {
public:
    virtual ~IWelcomeFeaturedLayout() = default;
    virtual const std::string &FeaturedLayoutId() const = 0;
    virtual bool Enabled() const = 0;
};

class IWelcomeFeaturedItemLayout {
public:
    virtual ~IWelcomeFeaturedItemLayout() = default;
    // The key of the template that the item is made from.
    virtual const std::string &FeaturedType() const = 0;
};

// A layout with a priority, by which the layouts of a section are sorted.
class IWelcomeFeaturedPriorityLayout {
public:
    virtual ~IWelcomeFeaturedPriorityLayout() = default;
    virtual int32_t Priority() const = 0;
};

// An element of the welcome screen's carousel. Designers author these, and the configuration changes them.
struct WelcomeFeaturedLayout : DataAsset, Norvex::IFromObject, IWelcomeFeaturedLayout {
    std::string featuredLayoutId;
    bool enabled = true;

    const std::string &FeaturedLayoutId() const override { return featuredLayoutId; }
    bool Enabled() const override { return enabled; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedLayout> type);
};

// One banner, made from the template of its type.
struct WelcomeFeaturedItemLayout : WelcomeFeaturedLayout, IWelcomeFeaturedItemLayout {
    std::string featuredType;

    const std::string &FeaturedType() const override { return featuredType; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedItemLayout> type);
};

struct WelcomeFeaturedPriorityItemLayout : WelcomeFeaturedItemLayout, IWelcomeFeaturedPriorityLayout {
    int32_t priority = 0;

    int32_t Priority() const override { return priority; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedPriorityItemLayout> type);
};

struct WelcomeFeaturedGenericItemLayout : WelcomeFeaturedPriorityItemLayout {
    std::string titleTextKey;
    std::string descriptionTextKey;
    std::string backgroundImage;
    std::string foregroundImage;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedGenericItemLayout> type);
};

// The banner for a class of events, or for a single event, which is named by its model's asset.
struct WelcomeFeaturedEventItemLayout : WelcomeFeaturedItemLayout {
    Norvex::ModelKind eventModelType;
    std::string titleTextKey;
    std::string descriptionTextKey;
    std::string backgroundImage;
    std::string foregroundImage;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedEventItemLayout> type);
};

struct WelcomeFeaturedGameTipItemLayout : WelcomeFeaturedItemLayout {
    std::string textBodyKey;
    std::string backgroundImage;
    std::string tipImage;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedGameTipItemLayout> type);
};

struct WelcomeFeaturedPriorityLayout : WelcomeFeaturedLayout, IWelcomeFeaturedPriorityLayout {
    int32_t priority = 0;

    int32_t Priority() const override { return priority; }
    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedPriorityLayout> type);
};

// Stands for a number of banners, either of current events or of tips.
struct WelcomeFeaturedLayoutGroup : WelcomeFeaturedPriorityLayout {
    int32_t maxLayouts = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedLayoutGroup> type);
};

struct WelcomeFeaturedEventLayoutGroup : WelcomeFeaturedLayoutGroup {
    static void Describe(TypeDescription<WelcomeFeaturedEventLayoutGroup> type);
};

struct WelcomeFeaturedGameTipLayoutGroup : WelcomeFeaturedLayoutGroup {
    static void Describe(TypeDescription<WelcomeFeaturedGameTipLayoutGroup> type);
};

// Holds other layouts, and shows nothing itself.
struct WelcomeFeaturedSectionDefinition : WelcomeFeaturedPriorityLayout {
    std::vector<std::string> featuredLayoutIds;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<WelcomeFeaturedSectionDefinition> type);
};

}
