/*
 * Tests the arithmetic behind the weights of spawners and the common access to the entries of
 * block factories. Weights are typed as decimals but kept as whole ten-thousandths, from which
 * totals and percentages are derived. Factory entries are read from a copy of each template,
 * cleared where the factory holds a list, and set again, after which the copy must be written out
 * exactly as its template.
 */
#include "LevelEditor/Board/FactoryEntries.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Board/Weights.h"

#include "Foundation/Json.h"
#include "Hostside/Scene/ContentLoader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

using namespace MatchGame;

TEST(WeightsTest, AreTypedAsDecimalsAndKeptAsTenThousandths) {
    // Halves go to the even neighbour: 0.00015 is 1.5 ten-thousandths and becomes 2, 0.00025 is
    // 2.5 and becomes 2 as well. Commas and outer spaces are accepted. Text that is no number, or
    // one too large for 32 bits, gives no value.
    const std::map<std::string, std::optional<int32_t>> kept{
        {"0.00015", 2},  {"0.00025", 2}, {"0.00125", 12},          {"0.00135", 14}, {"0.5", 5000}, {"2.34567", 23457},
        {"-0.0001", -1}, {"1e30", {}},   {"1,234.5000", 12345000}, {"a few", {}},   {"", {}},      {" 12 ", 120'000}};
    for (const auto &[text, weight] : kept)
        EXPECT_EQ(Weights::Parse(text), weight) << text;
    for (const int32_t weight : {12345000, 23456, -1, 0})
        EXPECT_EQ(Weights::Parse(Weights::ToText(weight)), weight);
    EXPECT_EQ(Weights::ToText(12345000), "1,234.5000");
}

TEST(WeightsTest, ASpawnerLeavesTheRestOfItsMaximumToOthers) {
    const auto spawner = CreateAsset<BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory>>();
    BlockData off;
    off.enabled = false;
    spawner->prototype.blocks = {
        {.weight = 5000}, {.weight = 15000, .dynamicWeight = 100}, {off, 7000}, {.weight = -3}};
    spawner->prototype.maxWeight = 40000;
    const Weights::Totals totals = *Weights::TotalsOf(spawner.get());
    // 5000 + 15000. Neither the disabled 7000 nor the negative -3 counts.
    EXPECT_EQ(totals.weight, 20000);
    EXPECT_EQ(totals.dynamicWeight, 98);
    // 5000 of the maximum 40000, not of the 20000 that the entries add up to.
    EXPECT_EQ(Weights::PercentText(5000, float(totals.maxWeight)), "12.50");
    // A negative weight is shown as zero.
    EXPECT_EQ(Weights::PercentText(-3, float(totals.maxWeight)), "0.00");
    // A total of zero must not lead to a division.
    EXPECT_EQ(Weights::PercentText(5000, 0), "0");
    EXPECT_FALSE(Weights::TotalsOf(CreateAsset<BlockModelFactoryDefinitionOf<SimpleBlockModelFactory>>().get()));
}

// Reading a factory's entries and setting them again changes nothing in it, whatever its type.
TEST(FactoryEntriesTest, AreTheSameWhateverHoldsThem) {
    AssetLoader &loader = ContentLoader::Current();
    const auto textOf = [&](const DataAsset &asset) {
        // Both assets are written with the same name, so the texts differ only where the contents
        // do.
        return Json::Stringify(loader.Write("copy", {{"", const_cast<DataAsset *>(&asset)}}));
    };
    for (const Ref<BlockModelFactoryDefinition> &model :
         loader.LoadAll<BlockModelFactoryDefinition>("pexlar/templates/spawners")) {
        SCOPED_TRACE(model->Name());
        // Loaded templates are shared, so the test changes a copy.
        const Owned<BlockModelFactoryDefinition> copy = CopyOf(*model);
        std::vector<FactoryEntries::Entry> entries = FactoryEntries::Of(*copy);
        // A factory that is no list has exactly one entry, which can be replaced but not cleared.
        if (FactoryEntries::IsList(*copy)) {
            FactoryEntries::Set(*copy, {});
            EXPECT_THAT(FactoryEntries::Of(*copy), testing::IsEmpty());
        } else
            EXPECT_EQ(entries.size(), 1u);
        FactoryEntries::Set(*copy, entries);
        EXPECT_EQ(textOf(*copy), textOf(*model));
    }
}

}
