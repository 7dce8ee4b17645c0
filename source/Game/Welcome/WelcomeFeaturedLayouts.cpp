/*
 * Reads the layouts of the welcome screen's banners from config values and describes their fields
 * to the type system. Each FromObject lets its base read first and then takes its own keys from
 * the same value. Two branches grow from the common base, one for single items, which have a
 * featuredType, and one for groups and sections, which don't. A new field that is both configured
 * and described has to be entered in FromObject and in Describe.
 */
#include "Game/Welcome/WelcomeFeaturedLayouts.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void WelcomeFeaturedLayout::FromObject(const Value &value) {
    // The keys are literals, so renaming a member doesn't change which key is read. Changing a
    // literal does, and configs that use the old key would no longer be understood.
    ConfigReader(value).Read("featuredLayoutId", featuredLayoutId).Read("enabled", enabled);
}
void WelcomeFeaturedLayout::Describe(TypeDescription<WelcomeFeaturedLayout> type) {
    type.Base<DataAsset>().Fields<&WelcomeFeaturedLayout::featuredLayoutId, &WelcomeFeaturedLayout::enabled>();
}
DESCRIBED_TYPE(WelcomeFeaturedLayout, "Tarrowby.WelcomeFeaturedLayout")

void WelcomeFeaturedItemLayout::FromObject(const Value &value) {
    WelcomeFeaturedLayout::FromObject(value);
    ConfigReader(value).Read("featuredType", featuredType);
}
void WelcomeFeaturedItemLayout::Describe(TypeDescription<WelcomeFeaturedItemLayout> type) {
    type.Base<WelcomeFeaturedLayout>().Fields<&WelcomeFeaturedItemLayout::featuredType>();
}
DESCRIBED_TYPE(WelcomeFeaturedItemLayout, "Tarrowby.WelcomeFeaturedItemLayout")

void WelcomeFeaturedPriorityItemLayout::FromObject(const Value &value) {
    WelcomeFeaturedItemLayout::FromObject(value);
    ConfigReader(value).Read("priority", priority);
}
void WelcomeFeaturedPriorityItemLayout::Describe(TypeDescription<WelcomeFeaturedPriorityItemLayout> type) {
    type.Base<WelcomeFeaturedItemLayout>().Fields<&WelcomeFeaturedPriorityItemLayout::priority>();
}
DESCRIBED_TYPE(WelcomeFeaturedPriorityItemLayout, "Tarrowby.WelcomeFeaturedPriorityItemLayout")

void WelcomeFeaturedGenericItemLayout::FromObject(const Value &value) {
    // Goes through the whole chain: featuredLayoutId and enabled, then featuredType, then
    // priority. With the four keys below, a generic banner reads eight.
    WelcomeFeaturedPriorityItemLayout::FromObject(value);
    ConfigReader(value)
        .Read("titleTextKey", titleTextKey)
        .Read("descriptionTextKey", descriptionTextKey)
        .Read("backgroundImage", backgroundImage)
        .Read("foregroundImage", foregroundImage);
}
void WelcomeFeaturedGenericItemLayout::Describe(TypeDescription<WelcomeFeaturedGenericItemLayout> type) {
    using Self = WelcomeFeaturedGenericItemLayout;
    type.Base<WelcomeFeaturedPriorityItemLayout>()
        .Fields<&Self::titleTextKey, &Self::descriptionTextKey, &Self::backgroundImage, &Self::foregroundImage>();
}
DESCRIBED_TYPE(WelcomeFeaturedGenericItemLayout, "Tarrowby.WelcomeFeaturedGenericItemLayout")

void WelcomeFeaturedEventItemLayout::FromObject(const Value &value) {
    // Builds on the item layout directly, so a priority in the config of an event banner isn't
    // read here.
    WelcomeFeaturedItemLayout::FromObject(value);
    // eventModelType goes into the name of the model kind. WelcomeFeaturedEvent searches by that
    // kind when it has no model.
    ConfigReader(value)
        .Read("eventModelType", eventModelType.name)
        .Read("titleTextKey", titleTextKey)
        .Read("descriptionTextKey", descriptionTextKey)
        .Read("backgroundImage", backgroundImage)
        .Read("foregroundImage", foregroundImage);
}
void WelcomeFeaturedEventItemLayout::Describe(TypeDescription<WelcomeFeaturedEventItemLayout> type) {
    type.Base<WelcomeFeaturedItemLayout>()
        .Fields<&WelcomeFeaturedEventItemLayout::eventModelType, &WelcomeFeaturedEventItemLayout::titleTextKey,
                &WelcomeFeaturedEventItemLayout::descriptionTextKey, &WelcomeFeaturedEventItemLayout::backgroundImage,
                &WelcomeFeaturedEventItemLayout::foregroundImage>();
}
DESCRIBED_TYPE(WelcomeFeaturedEventItemLayout, "Tarrowby.WelcomeFeaturedEventItemLayout")

void WelcomeFeaturedGameTipItemLayout::FromObject(const Value &value) {
    // A game tip reads neither a title nor a priority: it takes the three keys of the item layout
    // and adds three more.
    WelcomeFeaturedItemLayout::FromObject(value);
    ConfigReader(value)
        .Read("textBodyKey", textBodyKey)
        .Read("backgroundImage", backgroundImage)
        .Read("tipImage", tipImage);
}
void WelcomeFeaturedGameTipItemLayout::Describe(TypeDescription<WelcomeFeaturedGameTipItemLayout> type) {
    using Self = WelcomeFeaturedGameTipItemLayout;
    type.Base<WelcomeFeaturedItemLayout>().Fields<&Self::textBodyKey, &Self::backgroundImage, &Self::tipImage>();
}
DESCRIBED_TYPE(WelcomeFeaturedGameTipItemLayout, "Tarrowby.WelcomeFeaturedGameTipItemLayout")

void WelcomeFeaturedPriorityLayout::FromObject(const Value &value) {
    // Starts from the common base and not from the item layout, so groups and sections read no
    // featuredType. The priority here is a separate member from the one in the item branch, though
    // both use the same key.
    WelcomeFeaturedLayout::FromObject(value);
    ConfigReader(value).Read("priority", priority);
}
void WelcomeFeaturedPriorityLayout::Describe(TypeDescription<WelcomeFeaturedPriorityLayout> type) {
    type.Base<WelcomeFeaturedLayout>().Fields<&WelcomeFeaturedPriorityLayout::priority>();
}
DESCRIBED_TYPE(WelcomeFeaturedPriorityLayout, "Tarrowby.WelcomeFeaturedPriorityLayout")

void WelcomeFeaturedLayoutGroup::FromObject(const Value &value) {
    // A group reads four keys in all: featuredLayoutId, enabled, priority and maxLayouts.
    WelcomeFeaturedPriorityLayout::FromObject(value);
    ConfigReader(value).Read("maxLayouts", maxLayouts);
}
void WelcomeFeaturedLayoutGroup::Describe(TypeDescription<WelcomeFeaturedLayoutGroup> type) {
    type.Base<WelcomeFeaturedPriorityLayout>().Fields<&WelcomeFeaturedLayoutGroup::maxLayouts>();
}
DESCRIBED_TYPE(WelcomeFeaturedLayoutGroup, "Tarrowby.WelcomeFeaturedLayoutGroup")

void WelcomeFeaturedEventLayoutGroup::Describe(TypeDescription<WelcomeFeaturedEventLayoutGroup> type) {
    // Names only the base, so a field added to this class has to be listed here to be described.
    type.Base<WelcomeFeaturedLayoutGroup>();
}
DESCRIBED_TYPE(WelcomeFeaturedEventLayoutGroup, "Tarrowby.WelcomeFeaturedEventLayoutGroup")

void WelcomeFeaturedGameTipLayoutGroup::Describe(TypeDescription<WelcomeFeaturedGameTipLayoutGroup> type) {
    type.Base<WelcomeFeaturedLayoutGroup>();
}
DESCRIBED_TYPE(WelcomeFeaturedGameTipLayoutGroup, "Tarrowby.WelcomeFeaturedGameTipLayoutGroup")

void WelcomeFeaturedSectionDefinition::FromObject(const Value &value) {
    // Takes featuredLayoutId, enabled and priority from its bases. maxLayouts belongs to the group
    // class, so a section doesn't read it.
    WelcomeFeaturedPriorityLayout::FromObject(value);
    ConfigReader(value).Read("featuredLayoutIds", featuredLayoutIds);
}
void WelcomeFeaturedSectionDefinition::Describe(TypeDescription<WelcomeFeaturedSectionDefinition> type) {
    type.Base<WelcomeFeaturedPriorityLayout>().Fields<&WelcomeFeaturedSectionDefinition::featuredLayoutIds>();
}
DESCRIBED_TYPE(WelcomeFeaturedSectionDefinition, "Tarrowby.WelcomeFeaturedSectionDefinition")

}
