#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

// The fields that an inspector shows for a configuration or a record in it. Their tooltips come from one section of the
// PexlarTooltipDB.
class ConfigFields {
public:
    using Options = Norvex::GenericDataFieldOptions;
    template <typename T>
    using Field = Norvex::GenericDataField<T>;

    ConfigFields(const PexlarConfigBoardInspector *config, std::string_view tooltipSection)
        : config(config), tooltipSection(tooltipSection) {}

    template <typename T>
    Field<T> &Add(std::string_view label, T value, Options options = {}) {
        auto field = std::make_shared<Field<T>>(std::move(value), std::string(label), std::move(options));
        field->Options.ToolTip = TooltipFor(label);
        items.push_back(field);
        return *field;
    }
    Field<std::string> &AddChoice(std::string_view label, std::string value,
                                  std::shared_ptr<Norvex::IconList> choices) {
        Field<std::string> &field = Add(label, std::move(value));
        field.DataSource = std::move(choices);
        return field;
    }
    void Show(ListViewGenericData &list) const {
        list.SetDataSource(std::make_shared<ListViewGenericData::Items>(items));
    }

    const std::string &TooltipSection() const { return tooltipSection; }

    BoardEditingUtil::Fields items;

private:
    std::string TooltipFor(std::string_view label) const;

    const PexlarConfigBoardInspector *config;
    std::string tooltipSection;
};

// The value of the field with this label; null if the list has no such field.
template <typename T>
const T *ValueIn(const ListViewGenericData &list, std::string_view label) {
    for (const auto &field : *list.DataSource()) {
        const auto *const typed = dynamic_cast<const Norvex::GenericDataField<T> *>(field.get());
        if (typed && typed->Label() == label)
            return &typed->Value;
    }
    return nullptr;
}
// Copies the field's value to the target. True if they were different.
template <typename T>
bool TakeOver(const ListViewGenericData &list, std::string_view label, T &target) {
    const T *const value = ValueIn<T>(list, label);
    const bool isOther = value && !(*value == target);
    if (isOther)
        target = *value;
    return isOther;
}

// The blocks that a field offers as choices. The field also shows and keeps a current block that isn't among them.
class BlockDefinitionChoices {
public:
    using BlockDefinition = MatchGame::BlockDefinition;

    BlockDefinitionChoices(PexlarConfigBoardInspector *config, ElementSettingFlags flags);

    Ref<BlockDefinition> First() const;
    void AddTo(ConfigFields &fields, std::string_view label, const Ref<BlockDefinition> &current) const;
    // Sets current to the block that was chosen in the field. Returns false if nothing has changed.
    bool Choose(const ListViewGenericData &list, std::string_view label, Ref<BlockDefinition> &current) const;
    // The icon of the block; without one, the icon for any asset.
    Sprite *IconOf(const BlockDefinition *definition) const;

private:
    Ref<PexlarConfigBoardInspector> config;
    // Each item's data is a Ref<BlockDefinition>.
    std::shared_ptr<Norvex::IconList> blocks;
};

// Spawners to choose from: those of a level, and those that all levels share.
class SpawnerChoices {
public:
    using Spawner = Ref<MatchGame::BlockModelFactoryDefinition>;

    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Spawner Factory";

    // Adds a field for choosing one of the spawners that the inspector's asset may use.
    void AddTo(ConfigFields &fields, const Spawner &current, AbstractInspectorController &inspector);
    // Sets current to the chosen spawner. Returns false if nothing has changed.
    bool Choose(const ListViewGenericData &list, Spawner &current) const;

    // Returns a name such as "Fillings (2)".
    static std::string NameOf(int index, const Spawner &spawner);
    static Sprite *IconOf(const Spawner &spawner);
    // The icons of assets are white, and need a colour.
    static Color IconColor();

private:
    BoardEditingUtil::SpawnersByName availableSpawners;
};

}
