#include "CommonSdk/Utils/JsonExtensions.h"

#include "CommonSdk/Data/SettingSlip.h"
#include "CommonSdk/Utils/DeterministicJsonSerializer.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

namespace Kelvane::CommonSdk::Detail {

namespace {

// Refuses a field whose name in JSON isn't written out: a renamed member would no longer fit stored data and messages.
void RefuseNameOfMember(const Field &field) {
    if (field.isNamedByMember)
        throw InvalidOperationError("The description must write out the name of " + field.declarer->FullName() + "." +
                                    field.name + ", since JSON uses it");
}

class RecordWriter : public WriteContext {
public:
    RecordWriter(const JsonSettings &settings, bool isFull) : settings(settings), isFull(isFull) {}

    Value ReferenceTo(const Object &) override {
        throw InvalidOperationError("Records cannot refer to objects of the engine layer");
    }
    bool Includes(const Field &field, const Value &value) const override {
        if (settings.contractResolver ? !settings.contractResolver(field) : bool(field.marks.Find<JsonIgnore>()))
            return false;
        if (isFull)
            return true;
        RefuseNameOfMember(field);
        return !value.IsNull() || !(settings.omitsNulls || field.marks.Find<OmitNull>());
    }
    bool NamesEnums() const override { return settings.namesEnums; }

private:
    const JsonSettings &settings;
    bool isFull;
};

const Field *FindFieldInAnyCase(const Type &type, std::string_view name) {
    const Field *found = nullptr;
    type.ForEachField([&](const Field &field) {
        if (!field.isState && EqualsIgnoringCase(field.name, name))
            found = &field;
    });
    return found;
}

// Corrects the letter case of an enum member's name. Other values are returned as they are.
Value RightlySpelled(const Field &field, const Value &value) {
    const EnumType *type = value.IsText() ? EnumType::Find(field.type->Info()) : nullptr;
    if (type && !type->NumberOf(value.AsText()))
        for (const EnumType::Item &item : type->Items())
            if (EqualsIgnoringCase(item.name, value.AsText()))
                return item.name;
    return value;
}

// Turns a problem with the value into words that designers understand.
std::string InPlainWords(const std::string &problem, const Value &value) {
    constexpr std::pair<std::string_view, std::string_view> expectations[] = {{"Expected a text", "a text"},
                                                                              {"Expected a list", "a list"},
                                                                              {"Expected a dictionary", "a dictionary"},
                                                                              {"Expected an object", "a dictionary"},
                                                                              {"Expected a boolean", "true or false"},
                                                                              {"Expected ", "a number"},
                                                                              {"Not a valid value", "a number"}};
    const auto *const known = std::ranges::find_if(
        expectations, [&](const auto &expectation) { return problem.starts_with(expectation.first); });
    const bool isPlain = known == std::end(expectations) || known->second == NameOfKind(value);
    return isPlain ? problem : Format("expected {0}, found {1}", known->second, NameOfKind(value));
}

class RecordReader : public ReadContext {
public:
    explicit RecordReader(std::vector<SettingSlip> *slips = nullptr) : slips(slips) {}

    // Throws the first problem, with its place, if there was any.
    void ThrowAnyProblem() const {
        if (!problem.empty())
            throw FormatError(problem);
    }

    Object *FindReference(const Value &, const Type &) override {
        Report("Records cannot refer to objects of the engine layer");
        return nullptr;
    }
    void Report(const std::string &newProblem) override {
        Note(newProblem);
        if (problem.empty())
            problem = Path().empty() ? newProblem : PathText() + ": " + newProblem;
    }
    void ReadField(Instance object, const Field *field, const Value &value) override {
        if (!field)
            field = FindFieldInAnyCase(object.Class(), Path().back().AsText());
        if (!field)
            Note("", true);
        if (!field || field->marks.Find<JsonIgnore>())
            return;
        RefuseNameOfMember(*field);
        if (!value.IsNull()) {
            ReadContext::ReadField(object, field, RightlySpelled(*field, value));
            return;
        }
        try {
            object.At(*field).Set(value);
        } catch (const CastError &) {
            // The field can't be set to null, so it keeps its old value.
        }
    }

private:
    void Note(const std::string &newProblem, bool isUnknown = false) {
        if (!slips)
            return;
        SettingSlip &slip = slips->emplace_back();
        for (const Value &step : Path())
            slip.path.push_back(Convert<std::string>(step));
        slip.problem = newProblem;
        slip.isUnknown = isUnknown;
    }

    std::string problem;
    // Receives all problems and unknown names. Null if the caller doesn't want them.
    std::vector<SettingSlip> *slips;
};

}

Value WriteRecord(const FieldType &type, const void *place, const JsonSettings &settings) {
    RecordWriter writer(settings, false);
    return type.Write(place, writer);
}

std::string FullJsonString(const FieldType &type, const void *place) {
    const JsonSettings settings{.namesEnums = true, .contractResolver = &ForcedSerializeContractResolver};
    RecordWriter writer(settings, true);
    return Json::Stringify(type.Write(place, writer), true);
}

void ReadRecord(const FieldType &type, void *place, const Value &tree) {
    RecordReader reader;
    type.Read(place, tree, reader);
    reader.ThrowAnyProblem();
}

std::string FormatJson(const Value &tree, AdvancedFormatting formatting) {
    if (formatting == AdvancedFormatting::Deterministic)
        return DeterministicJsonSerializer(tree, DeterministicJsonSerializer::ThingToDo::SerializeOnly).ToString();
    return Json::Stringify(tree, formatting == AdvancedFormatting::Indented);
}

Value ParseJson(std::string_view text) { return Json::Parse(text); }

}

namespace Kelvane::CommonSdk {

std::vector<SettingSlip> FindSlips(const FieldType &type, void *record, const Dictionary &tree) {
    std::vector<SettingSlip> slips;
    Detail::RecordReader reader(&slips);
    type.Read(record, tree, reader);
    for (SettingSlip &slip : slips)
        if (!slip.isUnknown)
            slip.problem = Detail::InPlainWords(slip.problem, slip.ValueIn(tree));
    return slips;
}

bool ForcedSerializeContractResolver(const Field &field) {
    const bool isCommon =
        EqualsIgnoringCase(field.name, "CommonSettings") || EqualsIgnoringCase(field.name, "CommonConfig");
    return !isCommon || !field.marks.Find<JsonIgnore>();
}

std::shared_ptr<void> FromJson(std::string_view text, const Type &type) {
    const Value tree = Json::Parse(text);
    if (tree.IsNull())
        return nullptr;
    if (!tree.IsDictionary())
        throw FormatError("Expected an object for " + type.FullName());
    const std::shared_ptr<void> record = type.Create();
    Detail::RecordReader reader;
    ReadFields({record.get(), type}, tree.AsDictionary(), reader);
    reader.ThrowAnyProblem();
    return record;
}

}
