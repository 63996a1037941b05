#include "platform/graphics/batch.h"

#include <GLES2/gl2.h>

#include <cstddef>

#include "platform/base/log.h"

namespace engine {

std::array<Vertex, 4 * 16384> Batch::vertices;
size_t Batch::count = 0;
uint32_t Batch::newestTexture = 0;
uint8_t Batch::newestUnit = 0;

namespace {

constexpr size_t mostUnits = 8;   // what every phone has

const char* const vertexShader = R"(
attribute vec2 place;
attribute vec2 texturePlace;
attribute vec4 color;
attribute vec4 added;
attribute vec4 reading;
uniform vec2 scale;
varying vec2 where;
varying vec4 multiplied;
varying vec3 light;
varying vec3 field;
void main() {
    gl_Position = vec4(place * scale, 0.0, 1.0);
    where = texturePlace;
    multiplied = color;
    light = added.rgb;
    field = vec3(reading.x * 255.0, reading.y, reading.z * 63.75);
}
)";

// Pictures are twice as fine as a small screen; the bias keeps them sharp there.
const char* const fragmentShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 where;
varying vec4 multiplied;
varying vec3 light;
varying vec3 field;
)";
const char* const fragmentMain = R"(
void main() {
    vec4 texel = Read();
    if (field.z > 0.0) texel = vec4(clamp((texel.a - field.y) * field.z + 0.5, 0.0, 1.0));
    gl_FragColor = texel * multiplied + vec4(light * texel.a, 0.0);
}
)";

// One program for each number of textures in use: asking only for those is quicker.
struct Program {
    GLuint name = 0;
    GLint scale = -1;
};
std::array<Program, mostUnits + 1> programs;

std::array<uint32_t, mostUnits> units;
size_t unitCount = 0;
Vec2 viewSize;
int calls = 0;
GLuint vertexBuffer = 0, indexBuffer = 0;

std::string FragmentShader(size_t textures) {
    std::string text = fragmentShader;
    text += "uniform sampler2D pages[" + std::to_string(textures) + "];\nvec4 Read() {\n";
    for (size_t unit = 0; unit < textures; ++unit) {
        std::string number = std::to_string(unit);
        if (unit + 1 < textures) text += "if (field.x < " + number + ".5) ";
        text += "return texture2D(pages[" + number + "], where, -0.5);\n";
    }
    return text + "}\n" + fragmentMain;
}

GLuint Compile(GLenum kind, const std::string& text) {
    GLuint shader = glCreateShader(kind);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        std::array<char, 1000> message{};
        glGetShaderInfoLog(shader, message.size(), nullptr, message.data());
        LogFault(std::string("a shader can't be compiled: ") + message.data());
    }
    return shader;
}

const Program& ProgramFor(size_t textures) {
    Program& program = programs[textures];
    if (program.name) return program;
    program.name = glCreateProgram();
    glAttachShader(program.name, Compile(GL_VERTEX_SHADER, vertexShader));
    glAttachShader(program.name, Compile(GL_FRAGMENT_SHADER, FragmentShader(textures)));
    constexpr std::array attributes{"place", "texturePlace", "color", "added", "reading"};
    for (GLuint place = 0; place < attributes.size(); ++place) {
        glBindAttribLocation(program.name, place, attributes[place]);
    }
    glLinkProgram(program.name);
    glUseProgram(program.name);
    program.scale = glGetUniformLocation(program.name, "scale");
    for (size_t unit = 0; unit < textures; ++unit) {
        std::string page = "pages[" + std::to_string(unit) + "]";
        glUniform1i(glGetUniformLocation(program.name, page.c_str()), static_cast<GLint>(unit));
    }
    return program;
}

// Each four vertices make two triangles.
void MakeBuffers(size_t vertexCount) {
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

void DescribeVertices() {
    auto describe = [](GLuint place, GLint size, GLenum type, GLboolean normalized, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, size, type, normalized, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    describe(0, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, place));
    describe(1, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, texture));
    describe(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color));
    describe(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, added));
    describe(4, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, reading));
}

}   // namespace

void Batch::Begin(Vec2 size) {
    viewSize = size;
    calls = 0;
    if (!vertexBuffer) MakeBuffers(vertices.size());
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
    newestTexture = 0;
}

int Batch::CallCount() { return calls; }

uint8_t Batch::FindUnit(uint32_t texture) {
    auto used = units.begin() + static_cast<ptrdiff_t>(unitCount);
    auto unit = static_cast<size_t>(std::find(units.begin(), used, texture) - units.begin());
    if (unit == unitCount) {
        if (unitCount == mostUnits) End();
        unit = unitCount++;
        units[unit] = texture;
    }
    newestTexture = texture;
    return newestUnit = static_cast<uint8_t>(unit);
}

void Batch::Flush() {
    if (count == 0) return;
    for (size_t unit = 0; unit < unitCount; ++unit) {
        glActiveTexture(static_cast<GLenum>(GL_TEXTURE0 + unit));
        glBindTexture(GL_TEXTURE_2D, units[unit]);
    }
    glActiveTexture(GL_TEXTURE0);
    const Program& program = ProgramFor(unitCount);
    glUseProgram(program.name);
    glUniform2f(program.scale, 2 / viewSize.x, 2 / viewSize.y);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    DescribeVertices();
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    ++calls;
    count = 0;
}

}   // namespace engine
