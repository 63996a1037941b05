#include "platform/graphics/batch.h"

#include <GLES2/gl2.h>

#include <cstddef>
#include <span>

#include "platform/graphics/programs.h"
#include "platform/graphics/texture.h"
#include "platform/graphics/window.h"

namespace engine {

std::array<Vertex, 4 * 16384> Batch::vertices;
size_t Batch::count = 0;
std::vector<Batch::Run> Batch::runs;

namespace {

Vec2 viewSize;
int drawCalls = 0;
Batch::Mode mode = Batch::Mode::Draw;
float coveredArea = 0, slowArea = 0;
GLuint vertexBuffer = 0, indexBuffer = 0;

// Two triangles per quad.
void CreateBuffers(size_t vertexCount) {
    std::vector<uint16_t> indices;
    for (size_t first = 0; first < vertexCount; first += 4) {
        for (size_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(static_cast<uint16_t>(first + corner));
    }
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof indices[0]), indices.data(),
                 GL_STATIC_DRAW);
}

// Exact for upright quads; a rotated one that crosses the screen's edge is approximated.
float AreaOnScreen(const Vertex* quad) {
    auto corner = [&](int index) {
        const Vec2 half = viewSize * 0.5f, point = quad[index].position;
        return Vec2{std::clamp(point.x, -half.x, half.x), std::clamp(point.y, -half.y, half.y)};
    };
    return std::abs(Cross(corner(2) - corner(0), corner(3) - corner(1))) / 2;
}

void SetVertexAttributes() {
    auto setAttribute = [](GLuint location, GLint size, GLenum type, GLboolean normalized, size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, size, type, normalized, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    setAttribute(0, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, position));
    setAttribute(1, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, uv));
    setAttribute(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color));
    setAttribute(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, addColor));
    setAttribute(4, 2, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, sampleMode));
}

bool IsUpright(const Vertex* quad) {
    const Vec2 first = quad[0].position, second = quad[1].position, last = quad[3].position;
    return (first.x == second.x && first.y == last.y) || (first.y == second.y && first.x == last.x);
}

// Consecutive quads that are drawn alike.
struct DrawCall {
    // What the quads have in common.
    struct Style {
        uint32_t texture;
        Program program = Program::General;
        bool usesMipmaps = true;
        uint32_t tint = 0;         // of a TintedPicture
        bool isAdditive = false;   // only adds light, which takes less work than covering what is behind
        bool operator==(const Style&) const = default;
    };

    Style style;
    size_t first, end;       // vertices
    bool isUpright = true;   // all its quads are
    float area = 0;
    bool startsSubmission = false;
};

// Whether a quad shows its picture at less than half the size. Above that, bilinear filtering reads every texel.
bool NeedsMipmaps(const Vertex* quad, Vec2 textureSize, float pixelsPerUnit) {
    constexpr float maxTexelsPerPixel = 2.05f;
    auto isDense = [&](const Vertex& next) {
        const float texels = ((next.uv - quad->uv) * textureSize).Length();
        return texels > maxTexelsPerPixel * Distance(quad->position, next.position) * pixelsPerUnit;
    };
    return isDense(quad[1]) || isDense(quad[3]);
}

// The cheapest way to draw a quad.
DrawCall::Style StyleOf(const Vertex* quad, uint32_t texture, Vec2 textureSize) {
    constexpr uint32_t white = 0xffffffff;
    if (texture == Batch::noTexture) return {texture, Program::Fill};
    if (textureSize == Vec2{}) return {texture, Program::General, false};
    const bool isEven = std::all_of(
        quad, quad + 4, [&](const Vertex& corner) { return corner.color == quad->color && corner.addColor == 0; });
    const float pixelsPerUnit = Window::Viewport().Size().y / viewSize.y;
    const bool isWhite = isEven && quad->color == white;
    // Small quads in various colours share a draw call.
    constexpr float minPixels = 24;
    if (!isWhite && Distance(quad[0].position, quad[2].position) * pixelsPerUnit < minPixels) return {texture};
    if (NeedsMipmaps(quad, textureSize, pixelsPerUnit)) return {texture};
    if (isWhite) return {texture, Program::Picture, false};
    if (isEven) return {texture, Program::TintedPicture, false, quad->color};
    return {texture, Program::General, false};
}

// Only for the plain programs: the general one also draws many small quads, some of which add light.
bool IsAdditive(const Vertex* quad, Program program) {
    constexpr uint32_t alphaMask = 0xff000000;
    return program != Program::General &&
           std::all_of(quad, quad + 4, [](const Vertex& corner) { return (corner.color & alphaMask) == 0; });
}

// llvmpipe has a fast path for the tiles of the screen in which all quads are upright. Submitting large upright quads on
// their own, such as a battle's background, keeps those tiles free of the tilted ones before and after.
void SeparateUprightCalls(std::vector<DrawCall>& calls) {
    if (!IsLlvmpipe()) return;
    const float worthwhile = 0.05f * viewSize.x * viewSize.y;
    for (auto first = calls.begin(); first != calls.end();) {
        const auto end = std::ranges::find(first, calls.end(), !first->isUpright, &DrawCall::isUpright);
        float area = 0;
        for (const DrawCall& call : std::span(first, end)) area += call.area;
        if (first->isUpright && area > worthwhile) {
            first->startsSubmission = first != calls.begin();
            if (end != calls.end()) end->startsSubmission = true;
        }
        first = end;
    }
}

void Draw(const DrawCall& call) {
    constexpr size_t indicesPerQuad = 6;
    const auto& [texture, program, usesMipmaps, tint, isAdditive] = call.style;
    if (call.startsSubmission) glFlush();
    glBlendFunc(GL_ONE, isAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    UseProgram(program, viewSize, tint);
    if (program != Program::Fill) {
        glBindTexture(GL_TEXTURE_2D, texture);
        UseMipmaps(usesMipmaps);
    }
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>((call.end - call.first) / 4 * indicesPerQuad), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(call.first / 4 * indicesPerQuad * sizeof(uint16_t)));
}

}   // namespace

void Batch::Begin(Vec2 size) {
    viewSize = size;
    drawCalls = 0;
    coveredArea = slowArea = 0;
    if (!vertexBuffer) CreateBuffers(vertices.size());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glEnable(GL_BLEND);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
}

void Batch::End() {
    Flush();
    runs.clear();
}

void Batch::SetMode(Mode value) { mode = value; }

float Batch::Overdraw() { return coveredArea / (viewSize.x * viewSize.y); }

float Batch::SlowOverdraw() { return slowArea / (viewSize.x * viewSize.y); }

int Batch::DrawCallCount() { return drawCalls; }

void Batch::Replace(const std::function<void(const Vertex* quad)>& add) {
    static std::vector<Vertex> waiting;
    waiting.assign(vertices.begin(), vertices.begin() + static_cast<ptrdiff_t>(count));
    const std::vector<Run> waitingRuns = std::exchange(runs, {});
    count = 0;
    for (size_t index = 0; index < waitingRuns.size(); ++index) {
        UseTexture(waitingRuns[index].texture, waitingRuns[index].textureSize);
        const size_t end = index + 1 < waitingRuns.size() ? waitingRuns[index + 1].first : waiting.size();
        for (size_t first = waitingRuns[index].first; first < end; first += 4) add(&waiting[first]);
    }
}

void Batch::Flush() {
    if (count == 0) return;
    static std::vector<DrawCall> calls;
    calls.clear();
    for (size_t index = 0; index < runs.size(); ++index) {
        const Run& run = runs[index];
        const size_t end = index + 1 < runs.size() ? runs[index + 1].first : count;
        for (size_t first = run.first; first < end; first += 4) {
            const Vertex* quad = &vertices[first];
            DrawCall::Style style = StyleOf(quad, run.texture, run.textureSize);
            style.isAdditive = IsAdditive(quad, style.program);
            if (calls.empty() || calls.back().style != style) calls.push_back({.style = style, .first = first});
            DrawCall& call = calls.back();
            call.end = first + 4;
            call.isUpright &= IsUpright(quad);
            call.area += AreaOnScreen(quad);
        }
    }
    for (const DrawCall& call : calls) {
        coveredArea += call.area;
        if (call.style.program == Program::General) slowArea += call.area;
    }
    drawCalls += static_cast<int>(calls.size());
    if (mode == Mode::Draw) {
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
        SetVertexAttributes();
        SeparateUprightCalls(calls);
        for (const DrawCall& call : calls) Draw(call);
    }
    runs = {{runs.back().texture, runs.back().textureSize, 0}};
    count = 0;
}

}   // namespace engine
