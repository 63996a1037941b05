#include "platform/graphics/batch.h"

#include <GLES2/gl2.h>

#include <cstddef>

#include "platform/base/log.h"

namespace engine {

std::array<Vertex, 4 * 16384> Batch::vertices;
size_t Batch::count = 0;
std::vector<Batch::Run> Batch::runs;

namespace {

const char* const vertexShader = R"(
attribute vec2 position;
attribute vec2 texCoord;
attribute vec4 color;
attribute vec4 addColor;
attribute vec2 sampleMode;
uniform vec2 scale;
varying vec2 uv;
varying vec4 multiplyRgba;
varying vec3 addRgb;
varying vec2 mode;
void main() {
    gl_Position = vec4(position * scale, 0.0, 1.0);
    uv = texCoord;
    multiplyRgba = color;
    addRgb = addColor.rgb;
    mode = vec2(sampleMode.x, sampleMode.y * 63.75);
}
)";

// The art has twice the resolution of a small screen; a negative mipmap bias keeps it sharp there.
const char* const fragmentShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 uv;
varying vec4 multiplyRgba;
varying vec3 addRgb;
varying vec2 mode;
uniform sampler2D page;
void main() {
    vec4 texel = texture2D(page, uv, -0.5);
    if (mode.y > 0.0) texel = vec4(clamp((texel.a - mode.x) * mode.y + 0.5, 0.0, 1.0));
    gl_FragColor = texel * multiplyRgba + vec4(addRgb * texel.a, 0.0);
}
)";

GLuint program = 0;
GLint scaleUniform = -1;
Vec2 viewSize;
int drawCalls = 0;
Batch::Mode mode = Batch::Mode::Draw;
float coveredArea = 0;
GLuint vertexBuffer = 0, indexBuffer = 0;

GLuint Compile(GLenum type, const char* source) {
    GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        std::array<char, 1000> message{};
        glGetShaderInfoLog(shader, message.size(), nullptr, message.data());
        LogError(std::string("cannot compile shader: ") + message.data());
    }
    return shader;
}

void CreateProgram() {
    program = glCreateProgram();
    glAttachShader(program, Compile(GL_VERTEX_SHADER, vertexShader));
    glAttachShader(program, Compile(GL_FRAGMENT_SHADER, fragmentShader));
    constexpr std::array attributes{"position", "texCoord", "color", "addColor", "sampleMode"};
    for (GLuint location = 0; location < attributes.size(); ++location) {
        glBindAttribLocation(program, location, attributes[location]);
    }
    glLinkProgram(program);
    scaleUniform = glGetUniformLocation(program, "scale");
}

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

void DrawQuads(uint32_t texture, size_t first, size_t quads) {
    constexpr size_t indicesPerQuad = 6;
    glBindTexture(GL_TEXTURE_2D, texture);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(quads * indicesPerQuad), GL_UNSIGNED_SHORT,
                   reinterpret_cast<const void*>(first * indicesPerQuad * sizeof(uint16_t)));
}

}   // namespace

void Batch::Begin(Vec2 size) {
    viewSize = size;
    drawCalls = 0;
    coveredArea = 0;
    if (!vertexBuffer) CreateBuffers(vertices.size());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
}

void Batch::End() {
    Flush();
    runs.clear();
}

void Batch::SetMode(Mode value) { mode = value; }

float Batch::Overdraw() { return coveredArea / (viewSize.x * viewSize.y); }

int Batch::DrawCallCount() { return drawCalls; }

void Batch::Replace(const std::function<void(const Vertex* quad)>& add) {
    static std::vector<Vertex> waiting;
    waiting.assign(vertices.begin(), vertices.begin() + static_cast<ptrdiff_t>(count));
    const std::vector<Run> waitingRuns = std::exchange(runs, {});
    count = 0;
    for (size_t index = 0; index < waitingRuns.size(); ++index) {
        UseTexture(waitingRuns[index].texture);
        const size_t end = index + 1 < waitingRuns.size() ? waitingRuns[index + 1].first : waiting.size();
        for (size_t first = waitingRuns[index].first; first < end; first += 4) add(&waiting[first]);
    }
}

void Batch::Flush() {
    if (count == 0) return;
    for (size_t first = 0; mode == Mode::MeasureArea && first < count; first += 4)
        coveredArea += AreaOnScreen(&vertices[first]);
    if (mode == Mode::Draw) {
        if (!program) CreateProgram();
        glUseProgram(program);
        glUniform2f(scaleUniform, 2 / viewSize.x, 2 / viewSize.y);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
        SetVertexAttributes();
    }
    for (size_t index = 0; index < runs.size(); ++index) {
        const size_t first = runs[index].first, end = index + 1 < runs.size() ? runs[index + 1].first : count;
        if (first == end) continue;   // nothing was drawn with this texture
        ++drawCalls;
        if (mode == Mode::Draw) DrawQuads(runs[index].texture, first / 4, (end - first) / 4);
    }
    runs = {{runs.back().texture, 0}};
    count = 0;
}

}   // namespace engine
