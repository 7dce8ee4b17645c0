/*
 * Measures how fast the JSON tree is read, written, copied and compared, with RapidJSON and
 * nlohmann doing some of the same work for comparison. One generated text serves all benchmarks
 * and is built at its first use. What a benchmark needs besides the measured work, such as a
 * parsed tree, is made before its timed loop, and Report then turns the iterations into a rate in
 * bytes.
 */
#include "CommonSdk/Data/Data.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <malloc.h>
#include <random>

using Kelvane::CommonSdk::Data;

namespace {

// Keeps freed memory in the process. Otherwise some benchmarks spend most of their time on getting the same pages from
// the system again and again.
[[maybe_unused]] const bool keepsMemory =
    mallopt(M_TRIM_THRESHOLD, 1 << 30) && mallopt(M_MMAP_THRESHOLD, 1 << 30) && mallopt(M_TOP_PAD, 1 << 26);

// A configuration of 1 MB as the backend sends it: levels, their goals, rewards and texts.
std::string MakeConfiguration() {
    // The fixed seed repeats the same draws in every run, so that results can be compared. Adding
    // or moving a draw changes the values after it.
    std::mt19937 random(1);
    // Gives 0 to end - 1, so end must be above 0. For example, number(7) fits the seven blocks,
    // and 15 + number(20) gives 15 to 34.
    const auto number = [&random](int end) { return int64_t(random() % uint32_t(end)); };
    constexpr std::array blocks{"red", "blue", "green", "yellow", "crate", "ice_layer", "honey"};

    const List levels;
    size_t length = 0;
    while (length < 1'000'000) {
        const List goals;
        for (int64_t count = 1 + number(3); count > 0; --count)
            goals.Add(Dictionary{{"block", blocks[size_t(number(7))]}, {"amount", 5 + number(60)}});
        const List cells;
        for (int column = 0; column < 9; ++column)
            cells.Add(number(12));
        // Braces evaluate their entries from left to right, which keeps the draws in a fixed
        // order.
        const Dictionary level{
            {"id", "level_" + std::to_string(levels.Count())},
            {"moves", 15 + number(20)},
            {"isHard", number(8) == 0},
            {"difficulty", double(number(1000)) / 1000},
            {"successRate", std::uniform_real_distribution()(random)},
            {"goals", goals},
            {"firstRow", cells},
            {"rewards",
             Dictionary{{"coins", number(500)}, {"boosters", List{"hammer", "shuffle"}}, {"chest", nullptr}}},
            {"description", "Clear the board before the \"honey\" spreads over all of it."},
            {"startTime", 1'700'000'000'000 + number(1'000'000'000)}};
        // Counts the level and one separator, but not the outer object, so the text ends slightly
        // above 1,000,000 bytes.
        length += Json::Stringify(level).size() + 1;
        levels.Add(level);
    }
    return Json::Stringify(Dictionary{{"version", 12}, {"levels", levels}});
}

const std::string &Configuration() {
    static const std::string text = MakeConfiguration();
    return text;
}

// Takes the size of the text even where a tree is written, copied or compared, so that all rates
// share one unit.
void Report(benchmark::State &state) { state.SetBytesProcessed(int64_t(state.iterations() * Configuration().size())); }

void ReadTree(benchmark::State &state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Parse(Configuration()));
    Report(state);
}
BENCHMARK(ReadTree);

void ReadRapidJson(benchmark::State &state) {
    for (auto _ : state) {
        // Made anew in each round, so the time includes freeing the document.
        rapidjson::Document document;
        document.Parse(Configuration().data(), Configuration().size());
        benchmark::DoNotOptimize(document);
    }
    Report(state);
}
BENCHMARK(ReadRapidJson);

void ReadNlohmann(benchmark::State &state) {
    for (auto _ : state)
        benchmark::DoNotOptimize(nlohmann::json::parse(Configuration()));
    Report(state);
}
BENCHMARK(ReadNlohmann);

void WriteTree(benchmark::State &state) {
    const Value tree = Json::Parse(Configuration());
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::Stringify(tree));
    Report(state);
}
BENCHMARK(WriteTree);

void WriteRapidJson(benchmark::State &state) {
    rapidjson::Document document;
    document.Parse(Configuration().data(), Configuration().size());
    for (auto _ : state) {
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        document.Accept(writer);
        benchmark::DoNotOptimize(buffer.GetString());
    }
    Report(state);
}
BENCHMARK(WriteRapidJson);

void WriteNlohmann(benchmark::State &state) {
    const nlohmann::json tree = nlohmann::json::parse(Configuration());
    for (auto _ : state)
        benchmark::DoNotOptimize(tree.dump());
    Report(state);
}
BENCHMARK(WriteNlohmann);

void CopyTree(benchmark::State &state) {
    const Value tree = Json::Parse(Configuration());
    for (auto _ : state)
        benchmark::DoNotOptimize(tree.Clone());
    Report(state);
}
BENCHMARK(CopyTree);

void CopyNlohmann(benchmark::State &state) {
    const nlohmann::json tree = nlohmann::json::parse(Configuration());
    // Parentheses make a copy; braces could wrap the tree in a new array of one element.
    for (auto _ : state)
        benchmark::DoNotOptimize(nlohmann::json(tree));
    Report(state);
}
BENCHMARK(CopyNlohmann);

void CompareTrees(benchmark::State &state) {
    const Dictionary before = Json::Parse(Configuration()).AsDictionary();
    // The clone keeps the change below out of before. Level 500 exists, since a level takes only
    // some hundred bytes of the 1 MB.
    const Dictionary after = Value(before).Clone().AsDictionary();
    Data::SetPath(after, 99, "levels", 500, "rewards.coins");
    for (auto _ : state)
        benchmark::DoNotOptimize(Data::GetDelta(before, after));
    Report(state);
}
BENCHMARK(CompareTrees);

}
