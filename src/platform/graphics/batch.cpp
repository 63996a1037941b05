#include "platform/graphics/batch.h"

#include <GLES2/gl2.h>

#include <cstddef>

#include "platform/base/log.h"

namespace engine {

std::array<Vertex, 4 * 16384> Batch::vertices;
size_t Batch::count = 0;
uint32_t Batch::lastTexture = 0;
uint8_t Batch::lastUnit = 0;

namespace {

constexpr size_t maxUnits = 8;   // the minimum that OpenGL ES 2 guarantees

const char* const vertexShader = R"(
attribute vec2 position;
attribute vec2 texCoord;
attribute vec4 color;
attribute vec4 addColor;
attribute vec4 sampleMode;
uniform vec2 scale;
varying vec2 uv;
varying vec4 multiplyRgba;
varying vec3 addRgb;
varying vec3 mode;
void main() {
    gl_Position = vec4(position * scale, 0.0, 1.0);
    uv = texCoord;
    multiplyRgba = color;
    addRgb = addColor.rgb;
    mode = vec3(sampleMode.x * 255.0, sampleMode.y, sampleMode.z * 63.75);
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
varying vec3 mode;
)";
const char* const fragmentMain = R"(
void main() {
    vec4 texel = SampleTexel();
    if (mode.z > 0.0) texel = vec4(clamp((texel.a - mode.y) * mode.z + 0.5, 0.0, 1.0));
    gl_FragColor = texel * multiplyRgba + vec4(addRgb * texel.a, 0.0);
}
)";

// One shader program per number of textures in use, because fewer samplers are faster.
struct Program {
    GLuint id = 0;
    GLint scale = -1;
};
std::array<Program, maxUnits + 1> programs;

std::array<uint32_t, maxUnits> units;
size_t unitCount = 0;
Vec2 viewSize;
int drawCalls = 0;
Batch::Mode mode = Batch::Mode::Draw;
float coveredArea = 0;
GLuint vertexBuffer = 0, indexBuffer = 0;

std::string FragmentShader(size_t textures) {
    std::string source = fragmentShader;
    source += "uniform sampler2D pages[" + std::to_string(textures) + "];\nvec4 SampleTexel() {\n";
    for (size_t unit = 0; unit < textures; ++unit) {
        std::string number = std::to_string(unit);
        if (unit + 1 < textures) source += "if (mode.x < " + number + ".5) ";
        source += "return texture2D(pages[" + number + "], uv, -0.5);\n";
    }
    return source + "}\n" + fragmentMain;
}

GLuint Compile(GLenum type, const std::string& source) {
    GLuint shader = glCreateShader(type);
    const char* start = source.c_str();
    glShaderSource(shader, 1, &start, nullptr);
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

const Program& ProgramFor(size_t textures) {
    Program& program = programs[textures];
    if (program.id) return program;
    program.id = glCreateProgram();
    glAttachShader(program.id, Compile(GL_VERTEX_SHADER, vertexShader));
    glAttachShader(program.id, Compile(GL_FRAGMENT_SHADER, FragmentShader(textures)));
    constexpr std::array attributes{"position", "texCoord", "color", "addColor", "sampleMode"};
    for (GLuint location = 0; location < attributes.size(); ++location) {
        glBindAttribLocation(program.id, location, attributes[location]);
    }
    glLinkProgram(program.id);
    glUseProgram(program.id);
    program.scale = glGetUniformLocation(program.id, "scale");
    for (size_t unit = 0; unit < textures; ++unit) {
        std::string page = "pages[" + std::to_string(unit) + "]";
        glUniform1i(glGetUniformLocation(program.id, page.c_str()), static_cast<GLint>(unit));
    }
    return program;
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
    setAttribute(4, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, sampleMode));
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
    unitCount = 0;
    lastTexture = 0;
}

void Batch::SetMode(Mode value) { mode = value; }

float Batch::Overdraw() { return coveredArea / (viewSize.x * viewSize.y); }

int Batch::DrawCallCount() { return drawCalls; }

uint8_t Batch::FindUnit(uint32_t texture) {
    auto used = units.begin() + static_cast<ptrdiff_t>(unitCount);
    auto unit = static_cast<size_t>(std::find(units.begin(), used, texture) - units.begin());
    if (unit == unitCount) {
        if (unitCount == maxUnits) End();
        unit = unitCount++;
        units[unit] = texture;
    }
    lastTexture = texture;
    return lastUnit = static_cast<uint8_t>(unit);
}

void Batch::Flush() {
    if (count == 0) return;
    ++drawCalls;
    for (size_t first = 0; mode == Mode::MeasureArea && first < count; first += 4)
        coveredArea += AreaOnScreen(&vertices[first]);
    if (mode != Mode::Draw) {
        count = 0;
        return;
    }
    for (size_t unit = 0; unit < unitCount; ++unit) {
        glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
        glBindTexture(GL_TEXTURE_2D, units[unit]);
    }
    glActiveTexture(GL_TEXTURE0);
    const Program& program = ProgramFor(unitCount);
    glUseProgram(program.id);
    glUniform2f(program.scale, 2 / viewSize.x, 2 / viewSize.y);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    SetVertexAttributes();
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    count = 0;
}

}   // namespace engine
