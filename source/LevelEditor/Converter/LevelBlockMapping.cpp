#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "LevelEditor/Converter/LevelConverterInspectorController.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"

// The conversion that replaces blocks and assets in levels.
namespace LevelEditor {

using Converter = LevelConverterInspectorController;

void Converter::CollectMappers() {
    assetMapperDict.clear();
    blockMapperDict.clear();
    const LevelConverterDefinition *const settings = converterSettings();
    if (!settings)
        return;
    const auto warn = [this](const std::string &name) {
        consoleLogger->NewLine("\"" + name + "\" is mapped twice; the first time counts", nullptr,
                               Norvex::InfoType::Warning);
    };
    for (const LevelConverterDefinition::GuidMapper &mapper : settings->levelAssetMapper) {
        if (!assetMapperDict.try_emplace(mapper.fromGuid, mapper).second)
            warn(mapper.fromGuid);
    }
    for (const LevelConverterDefinition::BlockDataMapper &mapper : settings->blockDataMapper) {
        const auto [added, isNew] = blockMapperDict.try_emplace(mapper.fromName, mapper);
        if (!isNew) {
            warn(mapper.fromName);
            continue;
        }
        for (const std::string &variant : added->second.Initialize())
            warn(mapper.fromName + ": " + variant);
    }
}

// --- Reading data trees ---

static std::string TextIn(const Dictionary &place, std::string_view key) {
    const Value *const text = place.Find(key);
    return text && text->IsText() ? std::string(text->AsText()) : "";
}
// The dictionary under this key; empty if there is none.
static Dictionary RecordIn(const Dictionary &place, std::string_view key) {
    return Lenient<Dictionary>(place, key).value_or(Dictionary());
}
static List ListIn(const Dictionary &place, std::string_view key) { return Lenient<List>(place, key).value_or(List()); }
static std::vector<Dictionary> RecordsIn(const Dictionary &place, std::string_view key) {
    std::vector<Dictionary> records;
    for (const Value &entry : ListIn(place, key)) {
        if (entry.IsDictionary())
            records.push_back(entry.AsDictionary());
    }
    return records;
}

static std::vector<Dictionary> BlocksOfFactory(const Dictionary &document) {
    return RecordsIn(RecordIn(document, "prototype"), "blocks");
}

// --- Files ---

// The first problem that the game would report.
static std::string ProblemWith(const std::string &inputPath, const std::string &text) {
    const std::optional<std::string> path = AssetStore::Below(inputPath);
    if (!path)
        return "";
    const AssetLoader::Draft draft(AssetStore::Current().Loader(), std::string(ContentIndex::IdentifierOf(*path)),
                                   text);
    return draft.Problems().empty() ? "" : draft.Problems().front();
}

void Converter::MapLevelBlocks(const std::string &inputPath, const std::string &outputFolder, PexlarError &result) {
    std::string output, body;
    const auto flush = [&] {
        if (!body.empty())
            output += ProcessComponentBlock(body, result);
        body.clear();
    };
    const std::string input = ReadFile(PexlarUtils::PlaceOf(inputPath));
    for (std::string_view rest = input; !rest.empty();) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        const bool isHeader = line.starts_with("%") || line.starts_with("---");
        if (isHeader)
            flush();
        (isHeader ? output : body).append(line).append("\n");
    }
    flush();
    if (!result.NoError())
        return;

    const std::string fileName = std::filesystem::path(inputPath).filename().string();
    const std::string outputPath = outputFolder + "/" + fileName;
    if (convertedFiles.contains(outputPath))
        return result.SetException("Another level has become " + outputPath + " already");
    if (const std::string problem = ProblemWith(inputPath, output); !problem.empty())
        return result.SetException(problem);
    const std::optional<std::filesystem::path> place = PexlarUtils::PlaceToWrite(outputPath);
    if (!place)
        return result.SetException(outputPath + " leads out of the content");
    WriteFile(*place, output);
    consoleLogger->NewLine("Converted " + fileName + " -> " + outputPath);
    convertedFiles.insert(outputPath);
}

std::string Converter::ProcessComponentBlock(const std::string &body, PexlarError &result) const {
    Value tree;
    try {
        tree = Json::Parse(body);
    } catch (const JsonError &error) {
        result.SetException("This is no level of the project: " + error.Message());
        return "";
    }
    if (!tree.IsDictionary()) {
        result.SetException("This is no level of the project");
        return "";
    }
    // The main asset of the file, followed by the file's parts.
    std::vector<Dictionary> documents{tree.AsDictionary()};
    for (const auto &[key, part] : tree.AsDictionary()) {
        if (key.starts_with('#') && part.IsDictionary())
            documents.push_back(part.AsDictionary());
    }
    for (const Dictionary &document : documents) {
        ConvertBoardStateDefinition(document, result);
        const std::vector<Dictionary> blocks = BlocksOfFactory(document);
        ConvertBlockModelFactoryBlocks(document, result, !blocks.empty() && blocks.front().Has("block"));
        // Some factories have a single block, as a field of their prototype.
        for (const auto &[key, block] : RecordIn(document, "prototype")) {
            if (block.IsDictionary() && block.AsDictionary().Has("blockDefinition"))
                ConvertBlockModelFactorySingleBlock(block.AsDictionary(), result);
        }
    }
    return ToContentText(tree);
}

// --- Assets ---

void Converter::MapIdentifier(const Dictionary &place, std::string_view key, PexlarError &result) const {
    const std::string identifier = TextIn(place, key);
    if (identifier.empty())
        return;
    const auto mapper = assetMapperDict.find(identifier);
    if (mapper == assetMapperDict.end())
        result.SetException("Can't find mapping for guid: " + identifier);
    else if (const std::string target = mapper->second.mapToGuid(); !target.empty())
        place.Set(key, target);
}

void Converter::ConvertBlockModelFactoryBlocks(const Dictionary &document, PexlarError &result,
                                               bool isBlockWeight) const {
    for (const Dictionary &entry : BlocksOfFactory(document))
        ConvertBlockModelFactorySingleBlock(isBlockWeight ? RecordIn(entry, "block") : entry, result);
}
void Converter::ConvertBlockModelFactorySingleBlock(const Dictionary &block, PexlarError &result) const {
    MapIdentifier(block, "blockDefinition", result);
    for (const Dictionary &variant : RecordsIn(block, "variants"))
        MapIdentifier(variant, "variantDefinition", result);
}

// --- Boards ---

void Converter::ConvertBoardStateDefinition(const Dictionary &document, PexlarError &result) const {
    // Board definitions without a mapping stay.
    if (assetMapperDict.contains(TextIn(document, "boardDefinition")))
        MapIdentifier(document, "boardDefinition", result);
    ConvertBlocksOnCells(document, result);
    for (const Dictionary &goal : RecordsIn(RecordIn(document, "blockGoalSet"), "goals"))
        MapIdentifier(goal, "blockDetector", result);
}

// Finds another block with this name and of the same type, in whatever folder. If there is none, returns the name in
// the former block's folder.
static std::string BlockNamed(const std::string &name, const std::string &before) {
    if (const Type *const type = PexlarAssetDatabase::GetMainAssetTypeFromGUID(before)) {
        for (const std::string &found : PexlarAssetDatabase::FindAssets(name)) {
            if (found.ends_with("/" + name) && PexlarAssetDatabase::GetMainAssetTypeFromGUID(found) == type)
                return found;
        }
    }
    return before.substr(0, before.rfind('/') + 1) + name;
}

// Replaces the definitions of a block and its variants, as the settings map them. These name a block by its file,
// without the folder, and a variant by what follows the "#" in its identifier.
void Converter::RenameBlock(const Dictionary &block, PexlarError &result) const {
    const std::string before = TextIn(block, "blockDefinition");
    const std::string name = before.substr(before.rfind('/') + 1);
    const auto mapper = blockMapperDict.find(name);
    if (before.empty())
        return;
    if (mapper == blockMapperDict.end())
        return result.SetException("No mapping found for " + name);
    const std::string &newName = mapper->second.toName;
    const std::string identifier = newName.empty() ? before : BlockNamed(newName, before);
    block.Set("blockDefinition", identifier);
    for (const Dictionary &variant : RecordsIn(block, "variants")) {
        const std::string definition = TextIn(variant, "variantDefinition");
        const std::string variantName = definition.substr(definition.rfind('#') + 1);
        const auto known = mapper->second.variantDictionary.find(variantName);
        if (known != mapper->second.variantDictionary.end() && !known->second.toName.empty())
            variant.Set("variantDefinition", identifier + "#" + known->second.toName);
        else if (definition.starts_with(before + "#"))
            variant.Set("variantDefinition", identifier + "#" + variantName);
    }
    for (const Dictionary &contained : RecordsIn(block, "containedBlocks"))
        RenameBlock(contained, result);
}

// Returns the block for each letter that the document's BoardLegend files define.
static Dictionary LettersOfLegends(const Dictionary &document) {
    Dictionary letters;
    for (const Value &identifier : ListIn(document, "definitions")) {
        const std::optional<std::string> text =
            identifier.IsText() ? AssetStore::Current().Loader().LoadText(std::string(identifier.AsText()) + ".json")
                                : std::nullopt;
        for (const auto &[letter, block] :
             RecordIn(text ? Json::Parse(*text).AsDictionary() : Dictionary(), "blocks")) {
            if (!letters.Has(letter))
                letters.Set(letter, block);
        }
    }
    return letters;
}

// Returns the letter that stands for the block. A block without one gets a free letter, which is added to `own`.
static std::string LetterFor(const Value &block, const Dictionary &own, const Dictionary &shared) {
    for (const auto &[letter, known] : own) {
        if (known == block)
            return std::string(letter);
    }
    for (const auto &[letter, known] : shared) {
        if (known == block && !own.Has(letter))
            return std::string(letter);
    }
    for (char32_t letter = U'A';; ++letter) {
        const std::string text = ToUtf8(std::u32string(1, letter));
        if (!IsLetter(letter) || own.Has(text) || shared.Has(text))
            continue;
        own.Set(text, block);
        return text;
    }
}

void Converter::ConvertBlocksOnCells(const Dictionary &document, PexlarError &result) const {
    const Dictionary board = RecordIn(document, "boardModel");
    const Dictionary own = RecordIn(board, "blocks");
    const Dictionary shared = LettersOfLegends(document);
    const List layers = ListIn(board, "layers");
    std::set<char32_t> letters;
    for (const Value &layer : layers) {
        for (const Value &row : layer.AsList()) {
            const std::u32string cells = ToUtf32(row.AsText());
            letters.insert(cells.begin(), cells.end());
        }
    }

    std::map<char32_t, Value> redrawn;
    for (const char32_t letter : letters) {
        const std::string text = ToUtf8(std::u32string(1, letter));
        if (const Value *const block = own.Find(text)) {
            RenameBlock(block->AsDictionary(), result);
        } else if (const Value *const common = shared.Find(text)) {
            const Value renamed = common->Clone();
            RenameBlock(renamed.AsDictionary(), result);
            if (renamed != *common)
                redrawn.emplace(letter, renamed);
        }
    }
    if (redrawn.empty())
        return;
    std::map<char32_t, char32_t> newLetters;
    for (const auto &[letter, block] : redrawn)
        newLetters[letter] = ToUtf32(LetterFor(block, own, shared)).front();
    for (const Value &layer : layers) {
        for (Value &row : layer.AsList()) {
            std::u32string cells = ToUtf32(row.AsText());
            for (char32_t &cell : cells) {
                if (const auto other = newLetters.find(cell); other != newLetters.end())
                    cell = other->second;
            }
            row = ToUtf8(cells);
        }
    }
    if (board.Has("blocks") || own.IsEmpty())
        return;
    // In a file, the letters' meanings come before the rows.
    Dictionary withLetters{{"blocks", own}};
    for (const auto &[key, value] : board)
        withLetters.Set(key, value);
    document.Set("boardModel", withLetters);
}

}
