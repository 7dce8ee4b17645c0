/*
 * Measures how fast MessagePack documents are read and written, binary transforms applied and zip
 * entries unpacked. All benchmarks work on one generated level table, packed once by
 * LevelDocument, and hand their work to MeasureCodec, which runs the timed loop. What a benchmark
 * prepares before that call, such as trees, transforms and archives, isn't timed.
 */
#include "GameServices/msgpack/Documents.h"
#include "GameServices/xform/JXform.h"
#include "GameServices/zip/ZipInputStream.h"
#include "StandIns/Backend/Archive.h"

#include <benchmark/benchmark.h>

#define MSGPACK_NO_BOOST
#include <malloc.h>
#include <msgpack.hpp>
#include <zip.h>

// Each pair of benchmarks does the same work, once with our codec and once with a well-known library, on a
// configuration of 1 MB.

namespace {

// The fixed seed gives the same table at each call, so LevelTable(10) differs from LevelTable()
// only in the moves of every tenth level, 600 of 6000, each higher by one. With 0 the check before
// the modulo avoids a division by zero. Keys are added in alphabetical order, and numbering from
// 10000 keeps the level names equally long, so the tree is sorted already.
Dictionary LevelTable(int changedEvery = 0) {
    std::mt19937 random(4);
    const Dictionary levels;
    for (int number = 0; number < 6000; ++number) {
        const List goals;
        for (int goal = 0; goal < 3; ++goal)
            goals.Add(Dictionary{{"amount", int(random() % 300)}, {"kind", "block" + std::to_string(random() % 20)}});
        levels.Add("level" + std::to_string(10000 + number),
                   Dictionary{{"chance", double(random() % 1000) / 1001},
                              {"goals", goals},
                              {"hard", random() % 5 == 0},
                              {"moves", int(random() % 40) + (changedEvery && number % changedEvery == 0)},
                              {"stars", List{int(random() % 9000), int(random() % 90000), int(random() % 900000)}},
                              {"title", "The title of level " + std::to_string(number)}});
    }
    return {{"levels", levels}};
}

const Bytes &LevelDocument() {
    static const Bytes bytes = Packed(LevelTable());
    return bytes;
}

void MeasureCodec(benchmark::State &state, const auto &work) {
    // Without these two, most of the time would go into memory pages that the allocator gives back and fetches again.
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    // Blocks below 16 MB now come from the heap instead of a mapping of their own, which would be
    // unmapped at each free.
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    // The result is destroyed within the loop, so freeing a tree counts in the time.
    for (auto _ : state)
        benchmark::DoNotOptimize(work());
    // Each iteration counts as the size of the unpacked document, whatever the work reads or
    // writes, so the rates can be compared.
    state.SetBytesProcessed(state.iterations() * int64_t(LevelDocument().size()));
}

msgpack::object_handle UnpackedByJudge() {
    return msgpack::unpack(ByteView(LevelDocument()).Text().data(), LevelDocument().size());
}

void ReadMessagePack(benchmark::State &state) {
    MeasureCodec(state, [] { return Unpacked(LevelDocument()); });
}

void ReadMessagePackFromStream(benchmark::State &state) {
    MeasureCodec(state, [] {
        // Reading uses the stream up, so each iteration needs a new one.
        ViewStream stream(LevelDocument());
        gs::msgpack::MessagePackUnpacker unpacker(stream);
        return gs::msgpack::JSONValueTemplate::instance().read(unpacker, nullptr);
    });
}

void ReadMessagePackWithMsgpackCxx(benchmark::State &state) { MeasureCodec(state, UnpackedByJudge); }

// Builds a new tree and leaves the given one as it is. Dictionaries are reversed at every depth,
// as {amount, kind} to {kind, amount}, while lists keep their order.
Value WithKeysReversed(const Value &tree) {
    if (tree.IsList()) {
        const List list;
        for (const Value &element : tree.AsList())
            list.Add(WithKeysReversed(element));
        return list;
    }
    if (!tree.IsDictionary())
        return tree;
    std::vector<Dictionary::Entry> entries(tree.AsDictionary().begin(), tree.AsDictionary().end());
    const Dictionary reversed;
    for (; !entries.empty(); entries.pop_back())
        reversed.Add(entries.back().key, WithKeysReversed(entries.back().value));
    return reversed;
}

// With the argument 0, the keys are written in the tree's order, as in the next benchmark. With 1 and 2 they are
// sorted: 1 is for a tree that is in order already, 2 for one in reverse order.
void WriteMessagePack(benchmark::State &state) {
    const Value tree = state.range(0) == 2 ? WithKeysReversed(LevelTable()) : LevelTable();
    const gs::msgpack::JSONValueTemplate writer(state.range(0) == 0);
    MeasureCodec(state, [&] {
        gs::msgpack::MessagePackBufferPacker packer;
        writer.write(packer, tree);
        return packer.takeBytes();
    });
}

void WriteMessagePackWithMsgpackCxx(benchmark::State &state) {
    // The handle owns the unpacked objects, so it must live as long as the loop packs them.
    const msgpack::object_handle tree = UnpackedByJudge();
    MeasureCodec(state, [&] {
        msgpack::sbuffer bytes;
        msgpack::pack(bytes, *tree);
        return bytes.size();
    });
}

void ApplyTransformInMemory(benchmark::State &state) {
    gs::xform::JXform xform(LevelDocument(), Packed(LevelTable(10)));
    MeasureCodec(state, [&] { return xform.transform(LevelDocument()).value(); });
}

// Unlike the benchmark in memory, this one starts from the transform's serialized bytes and reads
// them in each iteration.
void ApplyTransformToStreams(benchmark::State &state) {
    const Bytes bytes = gs::xform::JXform(LevelDocument(), Packed(LevelTable(10))).toByteArray().value();
    MeasureCodec(state, [&] {
        ViewStream base(LevelDocument()), xform(bytes);
        MemoryStream output;
        // A failure is reported as an error of the benchmark, so it can't pass for a fast result.
        if (const std::optional<std::string> failure = gs::xform::JXform::transform(base, xform, output))
            state.SkipWithError(failure->c_str());
        return output.Length();
    });
}

std::string LevelArchive() {
    return StandIns::MakeArchive({{"levels", std::string(ByteView(LevelDocument()).Text())}});
}

void ReadZip(benchmark::State &state) {
    const std::string bytes = LevelArchive();
    Bytes content(LevelDocument().size());
    MeasureCodec(state, [&] {
        gs::zip::ZipInputStream archive(std::make_shared<ViewStream>(bytes));
        archive.GetEntry("levels");
        archive.ReadExactly(content);
        return content.back();
    });
}

void ReadZipWithLibzip(benchmark::State &state) {
    const std::string bytes = LevelArchive();
    // The spare byte lets the read meet the end of the entry instead of stopping exactly at its
    // last byte.
    Bytes content(LevelDocument().size() + 1);
    MeasureCodec(state, [&] {
        // The 0 leaves the buffer to bytes, so libzip doesn't free it. The archive takes over the
        // source, and zip_discard releases both without writing anything.
        zip_t *archive =
            zip_open_from_source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), ZIP_RDONLY, nullptr);
        zip_file_t *entry = zip_fopen(archive, "levels", 0);
        const zip_int64_t count = zip_fread(entry, content.data(), content.size());
        zip_fclose(entry);
        zip_discard(archive);
        return count;
    });
}

BENCHMARK(ReadMessagePack);
BENCHMARK(ReadMessagePackFromStream);
BENCHMARK(ReadMessagePackWithMsgpackCxx);
// Runs the benchmark with the arguments 0, 1 and 2.
BENCHMARK(WriteMessagePack)->DenseRange(0, 2);
BENCHMARK(WriteMessagePackWithMsgpackCxx);
BENCHMARK(ApplyTransformInMemory);
BENCHMARK(ApplyTransformToStreams);
BENCHMARK(ReadZip);
BENCHMARK(ReadZipWithLibzip);

}
