#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"

namespace LevelEditor {

// The fields that an inspector shows of a configuration, or of a record in it, with tooltips from one section.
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

// None where the list has no such field.
template <typename T>
const T *ValueIn(const ListViewGenericData &list, std::string_view label) {
    for (const auto &field : *list.DataSource()) {
        const auto *const typed = dynamic_cast<const Norvex::GenericDataField<T> *>(field.get());
        if (typed && typed->Label() == label)
            return &typed->Value;
    }
    return nullptr;
}
// Whether the field had another value than the target, which now has it too.
template <typename T>
bool TakeOver(const ListViewGenericData &list, std::string_view label, T &target) {
    const T *const value = ValueIn<T>(list, label);
    const bool isOther = value && !(*value == target);
    if (isOther)
        target = *value;
    return isOther;
}

// Kinds of blocks to choose from. What isn't among them stays, with its name.
class BlockDefinitionChoices {
public:
    using BlockDefinition = MatchGame::BlockDefinition;

    BlockDefinitionChoices(PexlarConfigBoardInspector *config, ElementSettingFlags flags);

    Ref<BlockDefinition> First() const;
    void AddTo(ConfigFields &fields, std::string_view label, const Ref<BlockDefinition> &current) const;
    // Takes over what was chosen in that field. False where that is what it was.
    bool Choose(const ListViewGenericData &list, std::string_view label, Ref<BlockDefinition> &current) const;
    // Of any block, or the workbench's for assets.
    Sprite *IconOf(const BlockDefinition *definition) const;

private:
    Ref<PexlarConfigBoardInspector> config;
    // Their data are definitions.
    std::shared_ptr<Norvex::IconList> blocks;
};

// The same for the spawners of a level, and for those that all levels share.
class SpawnerChoices {
public:
    using Spawner = Ref<MatchGame::BlockModelFactoryDefinition>;

    static constexpr std::string_view FIELD_SPAWNER_FACTORY = "Spawner Factory";

    // For what the inspector edits.
    void AddTo(ConfigFields &fields, const Spawner &current, AbstractInspectorController &inspector);
    // Takes over what was chosen. False where that is what it was.
    bool Choose(const ListViewGenericData &list, Spawner &current) const;

    // "Fillings (2)"
    static std::string NameOf(int index, const Spawner &spawner);
    static Sprite *IconOf(const Spawner &spawner);
    // Icons of assets are white.
    static Color IconColor();

private:
    BoardEditingUtil::SpawnersByName availableSpawners;
};

}
