/*
 * Works the inspectors for blocks and tiles as a designer would, by clicking buttons and choosing
 * from lists, and checks what they write into a GridCellInfo. The fixture makes an empty board,
 * its editor and the variants inspector from the game's configuration. The member cell is the
 * shared state: Pick resets it and lets the inspector lay out its fields, Choose and the buttons
 * change it, and Place puts its block on the board. An inspector has to be initialized with the
 * cell before Editor can find a field. The last test uses no inspector and asks the replacement
 * data directly.
 */
#include "Game/BoardPieces.h"
#include "LevelEditor/Board/Elements/MultiVariantColorInspectorController.h"
#include "LevelEditor/Board/Elements/ReplaceBlockData.h"
#include "LevelEditor/Board/Elements/TileDataInspectorController.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopFixture.h"
#include "Hostside/Canvas/Toggle.h"
#include "LevelEditor/Board/BoardModelEditor.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Board/VariantsInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Levels/BaseBoardServices.h"

namespace LevelEditor {

namespace {

using MatchGame::BlockDataField;
using MatchGame::BlockModel;
using testing::ElementsAre;
using Key = BlockDataField::Key;

// The game's own elements, with the inspectors that its configuration names for them.
class ElementInspectorsTest : public Norvex::DesktopTest {
protected:
    // The steps depend on each other. The content folder is set before anything is loaded, the
    // state gets its empty board before a model is made from it, and the editor is made from that
    // model.
    ElementInspectorsTest() {
        ContentLoader::SetFolder(std::filesystem::absolute("content"));
        services.emplace();
        editorConfig = Load<PexlarConfigBoardInspector>("pexlar/board/Editor");
        editorConfig->Initialize();
        config->configDB = {editorConfig, Load<HouseRules>("pexlar/board/HouseRules")};
        PexlarConfig::SetInstance(config.get());
        state->boardDefinition = Load<MatchGame::BoardDefinition>("board/Rules");
        state->colorFactory = Load<MatchGame::BlockModelFactoryDefinition>("board/SixColours");
        state->definitions = {Load<DataAsset>("board/Legend")};
        // Eight columns, eight rows and seven layers. The 7 is needed again where a stored board
        // is turned back into a model.
        state->boardModel = MatchGame::StoredBoard::Empty({8, 8, 7});
        board = BoardDrawing(*state).CreateBoardModel();
        editor.emplace(*board, *state, *editorConfig);
        picker = Instantiate(Load<VariantsInspectorController>("pexlar/board/Variants"), canvas->GetTransform());
        container =
            &RequireRect(*Instantiate(Load<Template>("ui/desktop/layout/Column")->Root(), canvas->GetTransform()));
        cell.hostsideAsset = state.get();
        cell.gridPos = Vector2Int(3, 3);
    }
    ~ElementInspectorsTest() override { Destroy(picker->Host()); }

    template <typename T>
    static Ref<T> Load(std::string_view name) {
        return ContentLoader::Current().Load<T>(name);
    }
    // The definition has to be in the cell before Initialize, which works from what the cell
    // holds. Two steps then pass before a test looks for buttons or fields.
    void Pick(const std::string &block) {
        cell.ResetBlockElementData(true);
        cell.selectedBlockData->blockDefinition = Tarrowby::BlockNamed(block);
        picker->Initialize(cell, *editorConfig, container.Get());
        Step(2);
    }
    // Looks at the cell's position, in the layer that is the default depth of the block. The
    // result is null if nothing stands there. A failed EXPECT lets the method go on; ASSERT can't
    // be used here, as it returns without a value.
    const BlockModel *Place() {
        EXPECT_TRUE(editor->PlaceBoardElement(cell).NoError());
        return board->TryGetBlockModel(
            Vector3Int(*cell.gridPos, cell.selectedBlockData->blockDefinition->DefaultDepth()));
    }
    // The editor of the field with this label.
    template <typename T>
    T &Editor(std::string_view label) {
        // The label is searched in the data source, which has an entry for each item. The control
        // is taken from the item's component, and only after the list has scrolled to it and a
        // step has passed. If a label occurs twice, the first one counts.
        for (auto *const list : container->GetComponentsInChildren<ListViewGenericData>()) {
            for (int i = 0; i < list->ItemsCount(); i++) {
                if ((*list->DataSource())[i]->Label() != label)
                    continue;
                list->ScrollTo(i);
                Step();
                return *list->GetItemComponent(i)->template GetComponentInChildren<T>();
            }
        }
        // The method returns a reference, so it has no way to say "not found" but to throw.
        throw MissingReferenceError("There is no field " + std::string(label));
    }
    void Choose(std::string_view label, std::string_view name) {
        Norvex::ComboBox &choices = Editor<Norvex::ComboBox>(label);
        choices.SetSelectedIndex(choices.FindItem(name));
        Step();
    }
    // These are the data fields of the block itself. Those of its variants, such as the order of a
    // lift, aren't among them.
    std::vector<std::pair<Key, int32_t>> Fields() const {
        std::vector<std::pair<Key, int32_t>> fields;
        for (const BlockDataField &field : cell.selectedBlockData->dataFields)
            fields.emplace_back(field.key, field.value);
        return fields;
    }

    // Optional, so that it can be made in the constructor's body, after the content folder is set.
    std::optional<MatchGame::BaseBoardServices> services;
    const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
    const Owned<MatchGame::BoardStateDefinition> state = CreateAsset<MatchGame::BoardStateDefinition>();
    Ref<PexlarConfigBoardInspector> editorConfig;
    std::unique_ptr<MatchGame::BoardModel> board;
    // Declared after the board, the state and the configuration that it is made from, and so
    // destroyed before them.
    std::optional<BoardModelEditor> editor;
    Ref<VariantsInspectorController> picker;
    Ref<RectTransform> container;
    GridCellInfo cell;
};

}

TEST_F(ElementInspectorsTest, EachLookOfEveryBlockStandsOnTheBoardAsItWasChosenAlsoWhenItIsSaved) {
    std::map<std::string, size_t> looks;
    for (const BlockDefInfo &info : editorConfig->blockDefinitions) {
        const std::string name = info.definition->Name();
        SCOPED_TRACE(name);
        Pick(name);
        // Blocks with the Custom method have their buttons among the fields in the container. For
        // the others, the buttons are in the picker.
        const bool isDrawn = info.unrollMethod == VariantUnrollMethod::Custom;
        std::set<std::string> placed;
        for (Button *const button :
             (isDrawn ? *container : *picker->GetTransform()).GetComponentsInChildren<Button>()) {
            button->Click();
            const BlockModel *const block = Place();
            ASSERT_TRUE(block);
            // A set, so buttons that lead to the same name, hp and display flag count as one look.
            placed.insert(Format("{0} {1} {2}", block->variants[0].name.Text(), block->variants[0].hp,
                                 block->variants[0].displayFlag));
            // Stores the board, makes a second model from the stored form and compares the block
            // at the same key in both. A property that is lost in saving makes the two differ.
            const auto saved = BoardDrawing(*state).CreateBoardModel(editor->Store(), 7);
            EXPECT_EQ(BoardDrawing::WholeOf(*saved, *saved->TryGetBlockModel(block->cubeKey)),
                      BoardDrawing::WholeOf(*board, *block));
        }
        looks[name] = placed.size();
        // The next block goes to the same cell, and must not meet what this one left there.
        editor->ClearAllBlocks(3, 3);
    }
    const std::map<std::string, size_t> several{{"Piece", 7}, {"Crate", 3},  {"Belt", 12}, {"FruitRoll", 12},
                                                {"Lift", 3},  {"Nozzle", 4}, {"Oven", 6},  {"Walnut", 2}};
    // A name that the configuration doesn't have gets the count 0 from the map's operator[], so a
    // missing block fails here too.
    for (const auto &[name, count] : several)
        EXPECT_EQ(looks[name], count) << name;
}

// All looks of a lift have the variant index 0, and differ only by the data field OrderId.
TEST_F(ElementInspectorsTest, ALiftGetsTheOrderOfItsNewLookAlsoWhenItHasOneAlready) {
    // The buttons are fetched again at each click, since the picker is initialized once more
    // between the two.
    const auto click = [this](size_t look) { picker->GetComponentsInChildren<Button>().at(look)->Click(); };
    Pick("Lift");
    click(1);
    picker->Initialize(cell, *editorConfig, container.Get());
    Step(2);
    click(2);
    const std::vector<BlockDataField> &fields = cell.selectedBlockData->variants.at(0).dataFields;
    // The second click has to replace the OrderId. If it added another, there would be two fields,
    // and the first would still hold the old order.
    ASSERT_EQ(fields.size(), 1u);
    EXPECT_EQ(fields[0].value, 3);
}

TEST_F(ElementInspectorsTest, WhatABlockCarriesIsChosenByNameAndNothingElseChanges) {
    Pick("Mouse");
    EXPECT_THAT(Fields(), ElementsAre(std::pair(Key::GoalContainerId, 0), std::pair(Key::GoalCount, 12)));
    Choose("GoalContainerId", "Plum");
    EXPECT_THAT(Fields(), ElementsAre(std::pair(Key::GoalContainerId, 5), std::pair(Key::GoalCount, 12)));
    // The value is none of the choices, and stays until one is chosen.
    cell.selectedBlockData->dataFields[0].value = 9;
    // Shows the fields again, now with the 9 that was written into the cell directly.
    picker->ClickSelectedButton(false);
    Step(2);
    Choose("GoalContainerId", "Lemon");
    EXPECT_EQ(cell.selectedBlockData->dataFields[0].value, 2);

    Pick("Walnut");
    Choose("FactoryId", "Lines");
    EXPECT_THAT(Fields(), ElementsAre(std::pair(Key::FactoryId, 0)));
    // No choice is stored as -1, because 0 is already the number of a factory, here Lines.
    Choose("FactoryId", "<None>");
    EXPECT_THAT(Fields(), ElementsAre(std::pair(Key::FactoryId, -1)));

    // The oven has no field FactoryId until something is chosen for it.
    Pick("Oven");
    EXPECT_THAT(Fields(), ElementsAre());
    Choose("FactoryId", "Specials");
    EXPECT_THAT(Fields(), ElementsAre(std::pair(Key::FactoryId, 1)));
    // A deleted spawner leaves an empty entry, so that the others keep their numbers.
    const auto factories = CopyOf(*Load<MatchGame::FactoriesConfigDefinition>("board/spawners/Fillings"));
    factories->factories.front() = nullptr;
    // The copy with the empty first entry joins the definitions, while the oven in the cell still
    // has the factory 1.
    state->definitions.push_back(factories.get());
    picker->ClickSelectedButton(false);
    Step(2);
    // Specials is still number 1. If the empty entry were skipped in counting, Specials would
    // become 0, and the oven's 1 would no longer lead to it.
    EXPECT_EQ(Editor<Norvex::ComboBox>("FactoryId").SelectedItem()->name, "Specials");
}

TEST_F(ElementInspectorsTest, ATileKeepsASpawnerThatIsntOffered) {
    const auto spawner =
        CreateAsset<MatchGame::BlockModelFactoryDefinitionOf<MatchGame::SimpleBlockModelFactory>>("Old");
    cell.selectedTileModel = std::make_shared<MatchGame::TileData>();
    // This factory is made by the test, so it isn't one of the choices that the inspector offers.
    cell.selectedTileModel->spawnerFactory = spawner.get();
    picker->Initialize(cell, *editorConfig, container.Get());
    Step(2);
    Editor<Toggle>(TileDataInspectorController::FIELD_NO_SHUFFLE).SetOn(true);
    Choose(TileDataInspectorController::FIELD_GRAVITY, "W");
    EXPECT_TRUE(cell.selectedTileModel->noShuffle);
    EXPECT_EQ(cell.selectedTileModel->gravity, MatchGame::Directions::Key::W);
    // Two other fields were changed through the inspector. Neither change may write the spawner's
    // list back, as that would lose a spawner which the list can't show.
    EXPECT_EQ(cell.selectedTileModel->spawnerFactory.Get(), spawner.get());
    Choose(TileDataInspectorController::FIELD_SPAWNER_FACTORY, "CookieSpawner");
    EXPECT_EQ(cell.selectedTileModel->spawnerFactory->Name(), "CookieSpawner");
    // Here <None> clears the reference. For a FactoryId it is stored as -1.
    Choose(TileDataInspectorController::FIELD_SPAWNER_FACTORY, "<None>");
    EXPECT_FALSE(cell.selectedTileModel->spawnerFactory);
}

TEST_F(ElementInspectorsTest, PartsOfABlockHaveColoursOfTheirOwn) {
    // One variant with 3 hp stands for the oven's three parts. The inspector makes a variant for each part.
    cell.selectedBlockData->blockDefinition = Load<MatchGame::BlockDefinition>("board/blocks/oven/Oven");
    cell.selectedBlockData->variants = {{.variantIndex = 1, .hp = 3}};
    const auto colours =
        Instantiate(Load<MultiVariantColorInspectorController>("pexlar/board/inspectors/Colours"), container.Get());
    colours->Initialize(cell, *editorConfig, container.Get());
    const auto parts = [&] {
        std::vector<std::pair<int32_t, uint64_t>> found;
        for (const MatchGame::BlockVariantData &variant : cell.selectedBlockData->variants)
            found.emplace_back(variant.variantIndex, variant.displayFlag);
        return found;
    };
    // Each part has a bit of its own in the display flag: 1, 2 and 4 for the three hp. All of them
    // start with the variant index 1 of the single variant.
    EXPECT_THAT(parts(), ElementsAre(std::pair(1, 1u), std::pair(1, 2u), std::pair(1, 4u)));
    // The second box belongs to the part with the flag 2, so that part alone changes its index to
    // 0.
    colours->GetComponentsInChildren<Norvex::ComboBox>()[1]->SetSelectedIndex(0);
    EXPECT_THAT(parts(), ElementsAre(std::pair(1, 1u), std::pair(0, 2u), std::pair(1, 4u)));
}

TEST_F(ElementInspectorsTest, TheFirstReplacementThatFitsCounts) {
    const auto definition = Load<MatchGame::BlockDefinition>("board/blocks/oven/Oven");
    const auto variants = definition->VariantDefinitions();
    // The hp marks the entry, so the number found tells which entry was used.
    const auto entry = [](std::vector<Ref<MatchGame::VariantDefinition>> from, int32_t hp, bool enabled = true) {
        ReplaceBlockData::PerVariantReplacementData data;
        data.enabled = enabled;
        data.fromVariants = std::move(from);
        data.blockDataList = {{.variants = {{.hp = hp}}}};
        return data;
    };
    ReplaceBlockData::PerBlockReplacementData replacements{
        definition, {entry({}, 1, false), entry({variants[1], variants[0]}, 2), entry({nullptr}, 3), entry({}, 4)}};
    // No entry has 0 hp, so 0 can stand for no replacement.
    const auto replacementOf = [&](int32_t variant) {
        const auto found = replacements.FindReplacementBlockData(&definition->CreateModel(variant, *board));
        return found ? found->front().variants.front().hp : 0;
    };
    // The first entry would take any variant but is disabled, so the second one counts, whose list
    // begins with variant 1.
    EXPECT_EQ(replacementOf(1), 2);
    // Variant 0 is second in that list, which isn't enough for a match. The entry with the null
    // takes it, and the empty list with 4 hp isn't reached.
    EXPECT_EQ(replacementOf(0), 3);
    EXPECT_FALSE(replacements.FindReplacementBlockData(nullptr));
    // Leaves the disabled entry alone, so nothing fits any more.
    replacements.variantDataList.resize(1);
    EXPECT_EQ(replacementOf(0), 0);
}

}
