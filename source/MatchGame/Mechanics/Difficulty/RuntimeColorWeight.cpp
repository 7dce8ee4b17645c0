/*
 * Turns colour ratios such as "4.50" into weights for the entries of the board's random colour
 * factory. Both Initialize and Finalize lead to ApplyColorInfo, which gets a table of weights by
 * colour from GetColorTableWeights and writes it to the factory. To build the table, the two
 * ratios are parsed, lengthened if the level needs more colours than they have, and dealt out
 * along an ordered list of colours. BakedColors supplies the head of that list from goals, board
 * and spawners. state.appliedColorInfo holds the info applied last, so equal info isn't applied
 * twice and switching it off can bring back the designed weights.
 */
#include "MatchGame/Mechanics/Difficulty/RuntimeColorWeight.h"

#include "MatchGame/Board/BlockModelFactories.h"
#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

namespace MatchGame {

using Check = RuntimeColorWeightSettings::BakedColorCheckFlags;
using ColorEntry = RandomBlockModelFactory::Entry;

namespace {

// A scoped enum has no & of its own, hence the casts. With None on either side the result is
// false.
bool Has(Check flags, Check flag) { return (static_cast<int32_t>(flags) & static_cast<int32_t>(flag)) != 0; }

void AddError(RuntimeColorWeight::Errors *errors, const std::string &message) {
    if (errors)
        errors->push_back(message);
}

// The colours of a factory with their weights as designed, whatever these are on a board now. Empty for a factory that
// isn't random.
struct DesignedColors {
    explicit DesignedColors(const BlockModelFactoryDefinition *colorFactory)
        : factory(colorFactory ? colorFactory->Create() : nullptr) {
        // dynamic_cast lets null through, so a missing definition also leaves the entries empty.
        if (auto *colors = dynamic_cast<RandomBlockModelFactory *>(factory.get()))
            entries = colors->Entries();
    }

    // Owns the blocks that the entries refer to.
    std::unique_ptr<BlockModelFactory> factory;
    // Copies of these entries still point into factory, so their block pointers must not be used
    // once this object is gone.
    std::vector<ColorEntry> entries;
};

// Returns the given colours, then the others from the greatest weight down.
template <typename WeightOf>
std::vector<int32_t> OrderColors(std::vector<int32_t> order, std::vector<ColorEntry> designed, WeightOf weightOf) {
    // The sort is stable, so colours of equal weight keep the designers' order. Example: with
    // order {3} and designed weights 10, 30, 20 and 30 for colours 0, 1, 3 and 2, the result is
    // {3, 1, 2, 0}.
    std::stable_sort(designed.begin(), designed.end(),
                     [&](const ColorEntry &a, const ColorEntry &b) { return weightOf(a) > weightOf(b); });
    for (const ColorEntry &entry : designed) {
        const int32_t color = entry.block->FirstVariantIndex();
        // Skips entries without variants and colours that are in the list already, so a needed
        // colour isn't given a second slot.
        if (!entry.block->variants.empty() && std::find(order.begin(), order.end(), color) == order.end())
            order.push_back(color);
    }
    return order;
}

// Finds the colours that a level can't do without.
class BakedColors {
public:
    BakedColors(const RuntimeColorWeightSettings &settings, BoardModel &board) : settings(settings), board(board) {}

    // Returns the baked colours, the most important first.
    std::vector<int32_t> Find(const BlockGoalSet *goals) {
        // Goals must come first, since the other two checks overwrite a priority with 1. Example:
        // goals ask for 20 blue and 15 red, and blue is on the board. Blue drops from 20 to 1, red
        // keeps 15, and so red comes before blue.
        if (goals && Has(settings.bakedColorChecksPerformed, Check::Goals))
            AddGoals(*goals);
        if (Has(settings.bakedColorChecksPerformed, Check::Board))
            AddBoard();
        if (Has(settings.bakedColorChecksPerformed, Check::Spawner))
            AddSpawners();
        // Colours of equal priority stay in the order in which they were found: goals, board,
        // spawners. Nothing clears the priorities, so a second call of Find on the same object
        // would add the goals' counts again.
        std::stable_sort(priorities.begin(), priorities.end(),
                         [](const Priority &a, const Priority &b) { return a.value > b.value; });
        std::vector<int32_t> colors;
        for (const Priority &priority : priorities)
            colors.push_back(priority.color);
        return colors;
    }

private:
    // A colour and how much the level needs it: the sum of its goals' counts, or 1 once the board
    // or a spawner supplies it.
    struct Priority {
        int32_t color;
        int32_t value;
    };

    // The colour's priority, which the caller may change. Null for a colour that never counts as baked.
    int32_t *PriorityOf(int32_t color) {
        const Ref<ColorSet> &names = board.Definition().colorSet;
        const ColorSet::Color *named = names ? names->GetColor(color) : nullptr;
        // Compares by name, as an index of the board's colour set needn't mean the same colour in
        // nonBakedColors. A colour without a name in the board's set can't be excluded.
        if (named && settings.nonBakedColors && settings.nonBakedColors->GetColorIndex(named->name) >= 0)
            return nullptr;
        const auto found = std::find_if(priorities.begin(), priorities.end(),
                                        [&](const Priority &priority) { return priority.color == color; });
        // The pointer leads into the vector, so use it before the next call, which may add an
        // entry and move the others.
        return found != priorities.end() ? &found->value : &priorities.emplace_back(Priority{color, 0}).value;
    }
    void Set(int32_t color) {
        if (int32_t *priority = PriorityOf(color))
            *priority = 1;
    }
    // Sums up over the goals: two goals for 10 and 15 blocks of one colour give it 25.
    void Add(int32_t color, int32_t count) {
        if (int32_t *priority = PriorityOf(color))
            *priority += count;
    }

    // One entry with this block and the flag of this check is enough to rule the block out.
    // Entries without a block have no effect.
    bool Counts(NameId block, Check check) const {
        return std::none_of(settings.invalidBlocks.begin(), settings.invalidBlocks.end(), [&](const auto &invalid) {
            return invalid.block && invalid.block->Id() == block && Has(invalid.checkTypeFlags, check);
        });
    }
    static bool HasColor(const VariantDefinition *variant) {
        return variant && variant->hasColor && variant->Name() != VariantDefinition::ANY_VARIANT;
    }
    static bool HasColor(const BlockDefinition &block, int32_t variantIndex) {
        return HasColor(block.TryGetVariant(variantIndex));
    }

    void AddGoals(const BlockGoalSet &goals) {
        for (const BlockGoal &goal : goals.Goals()) {
            if (!goal.blockDetector || goal.blockDetector->blocks.empty())
                continue;
            // Only the first block of a goal's detector is looked at, even if the detector accepts
            // several.
            const BlockDetector::Block &wanted = goal.blockDetector->blocks.front();
            if (!wanted.definition || !Counts(wanted.definition->Id(), Check::Goals) ||
                !HasColor(*wanted.definition, wanted.variantIndex))
                continue;
            if (!wanted.rcwCountAllVariants) {
                Add(wanted.variantIndex, goal.count);
                continue;
            }
            // Each coloured variant gets the full count, not a share of it: a goal of 30 for a
            // block with four such variants adds 30 to all four.
            const auto variantCount = static_cast<int32_t>(wanted.definition->VariantDefinitions().size());
            for (int32_t i = 0; i < variantCount; i++) {
                if (HasColor(*wanted.definition, i))
                    Add(i, goal.count);
            }
        }
    }

    // Gives each colour on the board a low priority, even if it is a goal, since there is some of it already.
    void AddBoard() {
        board.ForEachBlock([&](const BlockModel &block) {
            if (!block.HasColor() || !Counts(block.name, Check::Board))
                return;
            // With a parallel display type, all variants of the block count. With any other, the
            // loop stops after the first.
            const DisplayType display = block.variants[0].Definition()->displayType;
            const bool showsAll = display == DisplayType::Parallel || display == DisplayType::ParallelInverse;
            for (const Variant &variant : block.variants) {
                if (HasColor(variant.Definition()))
                    Set(variant.index);
                if (!showsAll)
                    break;
            }
        });
    }

    // Collects colours from the tiles' spawners and from the factories in the board's config,
    // following factories that refer to others.
    void AddSpawners() {
        // Skips the factory whose colours are to be weighted, since it doesn't tell which colours the level needs.
        walked = {board.ColorFactoryDefinition()};
        for (const TileModel &tile : board.Tiles())
            AddFactory(tile.spawnerFactory);
        if (const auto *config = board.TryGetDefinitionOfType<FactoriesConfigDefinition>())
            AddFactories(config->factories);
    }
    void AddFactories(const std::vector<Ref<BlockModelFactoryDefinition>> &factories) {
        for (const Ref<BlockModelFactoryDefinition> &factory : factories)
            AddFactory(factory.Get());
    }
    void AddFactory(const BlockModelFactoryDefinition *factory) {
        if (!factory || std::find(walked.begin(), walked.end(), factory) != walked.end())
            return;
        // Marked before its contents are followed, so that factories which refer to each other
        // don't cause endless recursion. It also spares a second walk through a factory that
        // several tiles share.
        walked.push_back(factory);
        if (const auto *simple = SettingsOf<SimpleBlockModelFactory>(*factory))
            AddSpawned(simple->block);
        else if (const auto *random = SettingsOf<RandomBlockModelFactory>(*factory))
            AddSpawned(*random);
        else if (const auto *sequence = SettingsOf<SequenceBlockModelFactory>(*factory)) {
            for (const BlockData &block : sequence->blocks)
                AddSpawned(block);
        } else if (const auto *list = SettingsOf<BlockModelFactoryList>(*factory))
            AddFactories(list->factories);
        else if (const auto *spawner = SettingsOf<SpawnerBlockModelFactory>(*factory)) {
            // A spawner factory counts with its own settings and with its fallback, which may be
            // null, as AddFactory checks for that.
            AddSpawned(*spawner);
            AddFactory(spawner->fallbackFactoryDefinition.Get());
        }
    }
    // Reads the settings straight from the definition, without creating a factory. Null if the
    // definition belongs to another class of factory, which lets AddFactory try one class after
    // the other.
    template <typename Factory>
    static const typename Factory::Settings *SettingsOf(const BlockModelFactoryDefinition &factory) {
        const auto *definition = dynamic_cast<const BlockModelFactoryDefinitionOf<Factory> *>(&factory);
        return definition ? &definition->prototype : nullptr;
    }
    void AddSpawned(const RandomBlockModelFactory::Settings &random) {
        for (const RandomBlockModelFactory::BlockWeight &entry : random.blocks)
            AddSpawned(entry.block);
    }
    // Only the first variant of a spawned block counts. Its colour gets priority 1, even if goals
    // had given it more.
    void AddSpawned(const BlockData &block) {
        if (block.enabled && block.blockDefinition && !block.variants.empty() &&
            Counts(block.blockDefinition->Id(), Check::Spawner) &&
            HasColor(*block.blockDefinition, block.FirstVariantIndex()))
            Set(block.FirstVariantIndex());
    }

    const RuntimeColorWeightSettings &settings;
    BoardModel &board;
    std::vector<Priority> priorities;
    // The factories already dealt with, and the colour factory, which is put in at the start to
    // keep it out of the search.
    std::vector<const BlockModelFactoryDefinition *> walked;
};

}

void RuntimeColorWeight::Initialize() {
    // Must be set before ApplyColorInfo, which does nothing while the mechanic is disabled.
    isEnabled = simulator->Configuration().useRuntimeColorSystem;
    ApplyColorInfo();
}

void RuntimeColorWeight::ApplyColorInfo() {
    const RuntimeColorInfo *info = simulator->GetRuntimeColorInfo();
    auto *colors = dynamic_cast<RandomBlockModelFactory *>(Board().ColorFactory());
    if (!isEnabled || !info || !colors)
        return;
    std::optional<RuntimeColorInfo> &applied = state.appliedColorInfo;
    if (!info->enabled) {
        // If this mechanic hasn't changed the weights, they stay as they are: a server may have sent them.
        if (!applied)
            return;
        // Forgets the info, so that the same info is applied afresh if it is enabled again later.
        applied.reset();
        const DesignedColors designed(Board().ColorFactoryDefinition());
        // Pairs the entries by position, which relies on the factory keeping them in the order of
        // its definition.
        for (size_t i = 0; i < std::min(designed.entries.size(), colors->Entries().size()); i++) {
            // The designed entry points to a block owned by the local object, which is destroyed
            // at the end of this branch. The factory's own pointer therefore has to be kept.
            const BlockData *const own = colors->Entries()[i].block;
            colors->Entries()[i] = designed.entries[i];
            colors->Entries()[i].block = own;
        }
        colors->Reinitialize();
        return;
    }
    // An empty optional equals no value, so the first call with enabled info gets past this.
    if (applied == *info)
        return;
    // Recorded even if the table turns out empty, so equal info isn't worked through again in
    // Finalize.
    applied = *info;
    const WeightTable weights =
        GetColorTableWeights(Board().ColorFactoryDefinition(), *info, &Board(), simulator->GetBlockGoalSet(), nullptr);
    // Without this, an empty table would set the weights of all coloured entries to 0 below.
    if (weights.empty())
        return;
    // The table decides alone: entries that designers disabled are enabled, and colours missing
    // from the table get 0 for both weights. Entries without variants stay as they are.
    for (ColorEntry &entry : colors->Entries()) {
        if (entry.block->variants.empty())
            continue;
        const auto found = weights.find(entry.block->FirstVariantIndex());
        const Weights weight = found != weights.end() ? found->second : Weights();
        entry.enabled = true;
        entry.weight = weight.base;
        entry.dynamicWeight = weight.dcw;
    }
    colors->Reinitialize();
}

// Describes the weights that the factory has at the time of the call. The info is shown only if
// the configuration turns the system on.
std::string RuntimeColorWeight::TuningDetails() const {
    const bool isOn = simulator->Configuration().useRuntimeColorSystem;
    std::string details = std::string("RT_CLR_WT: ") + (isOn ? "True" : "False");
    if (const RuntimeColorInfo *info = simulator->GetRuntimeColorInfo(); info && isOn)
        details += " (" + info->ToString() + ")";
    const auto *colors = dynamic_cast<const RandomBlockModelFactory *>(Board().ColorFactory());
    return details + " " + (colors ? colors->ToString() : "");
}

// Example: with "4.50", a precision of 100 and six designed colours, the first four in order get
// the default weight, the fifth gets half of it and the sixth is missing from the table. If colour
// 5 is the only baked one, it moves to the front and has full weight, whatever its designed
// weight.
RuntimeColorWeight::WeightTable
RuntimeColorWeight::GetColorTableWeights(const BlockModelFactoryDefinition *colorFactory,
                                         const RuntimeColorInfo &colorInfo, BoardModel *board,
                                         const BlockGoalSet *goals, Errors *errors) const {
    // The same precision must serve for parsing and for conversion, since 50 is half the weight at
    // 100 but a twentieth at 1000.
    const int32_t precision = PrecisionOf(colorInfo);
    std::optional<ColorRatio> base = ParseColor(colorInfo.baseColorRatio, precision);
    std::optional<ColorRatio> dcw = ParseColor(colorInfo.dcwColorRatio, precision);
    if (!base || !dcw) {
        const std::string message =
            "RuntimeColorWeight: null baseColors or dcwColors; using fallback; base:" + colorInfo.baseColorRatio +
            " dcw: " + colorInfo.dcwColorRatio;
        Services().LogError("RuntimeColorWeight", "GetColorTableWeights", message);
        AddError(errors, message);
        base = {settings.fallbackBaseColors.x, settings.fallbackBaseColors.y};
        dcw = {settings.fallbackDCWColors.x, settings.fallbackDCWColors.y};
    }
    std::vector<int32_t> baked;
    if (board) {
        // The two ratios are checked separately, as one may have enough colours for the baked ones
        // while the other has not.
        baked = BakedColors(settings, *board).Find(goals);
        TryIncreaseColorCount("Base", baked.size(), *base, precision, errors);
        TryIncreaseColorCount("DCW", baked.size(), *dcw, precision, errors);
    }

    const DesignedColors colors(colorFactory);
    const std::vector<ColorEntry> &designed = colors.entries;
    const auto colorCount = static_cast<int32_t>(designed.size());
    WeightTable table;
    // Gives the weight in slot i to colour i of the order, and stops at the end of the shortest
    // list. A slot with weight 0, or with a colour outside the range, is left out and not passed
    // on to the next colour.
    auto shareOut = [&](const ColorRatio &ratio, const std::vector<int32_t> &order, int32_t Weights::*kind) {
        const std::vector<int32_t> weights = ConvertColorRatioToWeights(ratio, precision);
        const size_t count = std::min({designed.size(), order.size(), weights.size()});
        for (size_t i = 0; i < count; i++) {
            if (weights[i] > 0 && IsInside(order[i], colorCount))
                table[order[i]].*kind = weights[i];
        }
    };
    // Ranks by the sum of both designed weights, in 64 bits since two large weights could overflow
    // 32. The dcw ranking below uses dynamicWeight alone, so the orders may differ after the baked
    // colours: weights 100 and 0 beat 50 and 20 here, but lose there.
    shareOut(*base,
             OrderColors(baked, designed,
                         [](const ColorEntry &entry) { return int64_t(entry.weight) + entry.dynamicWeight; }),
             &Weights::base);
    shareOut(*dcw, OrderColors(baked, designed, [](const ColorEntry &entry) { return entry.dynamicWeight; }),
             &Weights::dcw);
    return table;
}

// An unreadable ratio is reported but makes the result false only if strict is set. An empty ratio
// is no error. The comparison of the two ratios at the end counts whether strict is set or not.
bool RuntimeColorWeight::ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict, Errors *errors) const {
    const int32_t precision = PrecisionOf(colorInfo);
    auto parse = [&](const std::string &name, const std::string &text) {
        std::optional<ColorRatio> ratio = ParseColor(text, precision);
        if (!ratio)
            AddError(errors, "Invalid " + name + " (" + text + ")");
        return ratio;
    };
    std::optional<ColorRatio> base;
    if (!colorInfo.baseColorRatio.empty()) {
        base = parse("baseColorRatio", colorInfo.baseColorRatio);
        if (!base && strict)
            return false;
    }
    if (colorInfo.dcwColorRatio.empty())
        return true;
    const std::optional<ColorRatio> dcw = parse("dcwColorRatio", colorInfo.dcwColorRatio);
    if (!dcw)
        return !strict;
    if (!base)
        return true;

    // Adds the fractions to the whole colours: at a precision of 100, {4, 50} gives 4.5 and {4,
    // 50, 25} gives 4.75.
    auto effectiveCount = [&](const ColorRatio &ratio) {
        float count = static_cast<float>(ratio[0]);
        for (size_t i = 1; i < ratio.size(); i++)
            count += static_cast<float>(ratio[i]) / static_cast<float>(precision);
        return count;
    };
    const float baseCount = effectiveCount(*base);
    const float dcwCount = effectiveCount(*dcw);
    // Equal counts fail too: base "4.50" passes with dcw "4.05", as 4.5 is more than 4.05, but not
    // with dcw "4.50".
    if (baseCount > dcwCount)
        return true;
    AddError(errors, "baseColorRatio (" + colorInfo.baseColorRatio + ", ec=" + ToText(baseCount) +
                         ") has <= colors than dcwColorRatio (" + colorInfo.dcwColorRatio + ", ec=" + ToText(dcwCount) +
                         ")");
    return false;
}

const BoardServices &RuntimeColorWeight::Services() const {
    return simulator ? simulator->Services() : BoardServices::Current();
}

// The result is at least 1, whatever the settings say, so callers can divide by it.
int32_t RuntimeColorWeight::PrecisionOf(const RuntimeColorInfo &colorInfo) const {
    return colorInfo.fractionalPrecision > 0 ? colorInfo.fractionalPrecision
                                             : std::max(settings.fractionalColorRange.y, 1);
}

std::optional<RuntimeColorWeight::ColorRatio> RuntimeColorWeight::ParseColor(const std::string &text,
                                                                             int32_t precision) const {
    // The number of digits in a full fraction: 100 is divided down to 10 and then 1, which makes
    // 2. The first number isn't padded, or "4" would become 40. Longer fractions aren't cut:
    // "4.500" gives 500, which ValidateColors rejects at a precision of 100.
    size_t digits = 0;
    for (int32_t rest = precision; rest >= 10; rest /= 10)
        digits++;
    ColorRatio ratio;
    for (std::string &part : Split(text, '.')) {
        if (part.empty())
            return std::nullopt;
        // As in decimals, missing digits at the end are zeros: with a precision of 100, "2.5" means "2.50".
        if (!ratio.empty() && part.size() < digits)
            part.resize(digits, '0');
        const std::optional<int32_t> number = TryParse<int32_t>(part);
        if (!number)
            return std::nullopt;
        ratio.push_back(*number);
    }
    return ValidateColors(ratio, precision) ? std::optional(ratio) : std::nullopt;
}

// Needs at least one number in ratio. The limits themselves are allowed, so at a precision of 100
// a fraction of 100 is valid and gives one more colour the full weight.
bool RuntimeColorWeight::ValidateColors(const ColorRatio &ratio, int32_t precision) const {
    return ratio[0] >= settings.wholeColorRange.x && ratio[0] <= settings.wholeColorRange.y &&
           std::all_of(ratio.begin() + 1, ratio.end(), [&](int32_t fraction) {
               return fraction >= settings.fractionalColorRange.x && fraction <= precision;
           });
}

// Adds a single colour, however many are lacking. With the default percentages and a precision of
// 100, six baked colours and {4, 50} give {4, 50, 25}, since 4 + 2 - 1 = 5 colours are too few and
// half of 50 is 25. Five baked colours and {4} give {4, 30}.
void RuntimeColorWeight::TryIncreaseColorCount(const std::string &context, size_t bakedCount, ColorRatio &ratio,
                                               int32_t precision, Errors *errors) const {
    const int64_t colorCount = ratio[0] + static_cast<int64_t>(ratio.size()) - 1;
    if (static_cast<int64_t>(bakedCount) <= colorCount)
        return;
    const bool isWhole = ratio.size() == 1;
    const Vector2Int &percentage = settings.increaseColorsPercentage;
    const int64_t whole = isWhole ? precision : ratio.back();
    // The percentage is kept from 1 to 100, so the new colour doesn't outweigh the one it is
    // derived from. The division rounds down, and small weights can end up as 0.
    const auto added = static_cast<int32_t>(whole * std::clamp(isWhole ? percentage.x : percentage.y, 1, 100) / 100);
    ratio.push_back(added);
    const std::string message = "RuntimeColorWeight: not enough " + context + " colors; adding fractional weight (" +
                                std::to_string(added) + ")";
    Services().LogInfo("RuntimeColorWeight", "TryIncreaseColorCount", message);
    AddError(errors, message);
}

std::vector<int32_t> RuntimeColorWeight::ConvertColorRatioToWeights(const ColorRatio &ratio, int32_t precision) const {
    constexpr int32_t wholeWeight = RandomBlockModelFactory::BlockWeight::DEFAULT_WEIGHT;
    std::vector<int32_t> weights;
    size_t fraction = 1;
    // wholeColorRange.y limits the slots: with 6, {5, 50, 25} gives five full weights and one
    // half, and the 25 is dropped. Once the fractions run out, nothing more is added, so the list
    // may be shorter than the limit.
    for (int32_t slot = 0; slot < settings.wholeColorRange.y; slot++) {
        if (slot < ratio[0])
            weights.push_back(wholeWeight);
        else if (fraction < ratio.size())
            weights.push_back(static_cast<int32_t>(int64_t(ratio[fraction++]) * wholeWeight / precision));
    }
    return weights;
}

DESCRIBED_ENUM(Check, "MatchGame.RuntimeColorWeight.BakedColorCheckFlags", {"None", Check::None},
               {"Goals", Check::Goals}, {"Board", Check::Board}, {"Spawner", Check::Spawner})

void RuntimeColorWeightSettings::InvalidBlockInfo::Describe(TypeDescription<InvalidBlockInfo> type) {
    type.Fields<&InvalidBlockInfo::block, &InvalidBlockInfo::checkTypeFlags>();
}
void RuntimeColorWeightSettings::Describe(TypeDescription<RuntimeColorWeightSettings> type) {
    using Settings = RuntimeColorWeightSettings;
    // A setting added to the struct must be listed here as well to be part of the type's
    // description.
    type.Base<MechanicSettings>()
        .Fields<&Settings::bakedColorChecksPerformed, &Settings::wholeColorRange, &Settings::fractionalColorRange,
                &Settings::fallbackBaseColors, &Settings::fallbackDCWColors, &Settings::increaseColorsPercentage,
                &Settings::invalidBlocks, &Settings::nonBakedColors>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<RuntimeColorWeight>, "MatchGame.RuntimeColorWeightDefinition")

}
