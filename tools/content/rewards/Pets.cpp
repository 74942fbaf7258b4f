#include "Pets.h"

#include <fmt/format.h>

#include <map>
#include <set>
#include <sstream>

#include "engine/values/JsonRecords.h"
#include "tools/content/ContentKind.h"

namespace PetLines {
namespace {

std::string SmallFirst(std::string name) {
  if (!name.empty()) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
  return name;
}

// Reads a value from each word. Throws if there are fewer or more words.
template <class... Values>
void ReadWords(const std::string& text, const char* form, Values&... values) {
  std::istringstream words(text);
  std::string more;
  const bool hasAll = bool((words >> ... >> values));
  const bool hasMore = hasAll && bool(words >> more);
  if (!hasAll || hasMore) throw std::runtime_error(fmt::format("expected \"{}\"", form));
}

Constants::Season ReadSeason(const std::string& name) {
  using enum Constants::Season;
  static const std::map<std::string, Constants::Season> seasons = {{"Christmas", Christmas},
                                                                   {"Easter", Easter},
                                                                   {"GuyFawkes", GuyFawkes},
                                                                   {"Halloween", Halloween},
                                                                   {"Summer", Summer}};
  if (!seasons.contains(name)) throw std::runtime_error("there is no season called " + name);
  return seasons.at(name);
}

void ReadOption(const std::string& option, PetAccessory& thing) {
  static const std::map<std::string, std::string PetAccessory::*> texts = {
      {"position", &PetAccessory::position},
      {"pet", &PetAccessory::pet},
      {"parent", &PetAccessory::parent},
      {"child", &PetAccessory::child},
      {"animation", &PetAccessory::animation},
      {"soundEffect", &PetAccessory::soundEffect},
      {"collisionSound", &PetAccessory::collisionSound},
      {"key", &PetAccessory::jsonPropertyName},
      {"sister", &PetAccessory::jsonSisterPropertyName}};
  const std::string name = option.substr(0, option.find(' '));
  const std::string value = Trimmed(option.substr(name.size()));
  if (texts.contains(name)) ReadWords(value, "OPTION WORD", thing.*texts.at(name));
  else if (option == "hasPositionInScene") thing.hasPositionInScene = true;
  else if (option == "isConsumable") thing.isConsumable = true;
  else if (option == "physicsMaterial bouncy") thing.physicsMaterial = value;
  else if (name == "season") thing.season = ReadSeason(value);
  else if (name == "level") ReadWords(value, "level NUMBER", thing.level);
  else if (name == "gravityScale") ReadWords(value, "gravityScale NUMBER", thing.gravityScale);
  else if (name == "centerOfMass") {
    thing.useCustomCentreOfMass = true;
    thing.centerOfMass.resize(2);
    ReadWords(value, "centerOfMass X Y", thing.centerOfMass[0], thing.centerOfMass[1]);
  } else throw std::runtime_error("a thing has no option \"" + option + "\"");
}

void ReadOptions(const std::string& text, PetAccessory& thing) {
  std::istringstream options(text);
  for (std::string option; std::getline(options, option, ',');) ReadOption(Trimmed(option), thing);
}

class Reader {
 public:
  PetCatalogue all;

  // Returns the keys of the pictures that the line needs.
  std::vector<std::string> Read(const std::string& text) {
    pictures.clear();
    if (text.starts_with("things:")) ReadOptions(text.substr(7), heading.emplace());
    else if (text.starts_with("pet ")) ReadPet(text.substr(4));
    else if (text.starts_with("robot set ")) ReadRobotSet(text.substr(10));
    else if (text.starts_with("paint ")) ReadPaint(text.substr(6));
    else ReadThing(text);
    return pictures;
  }

 private:
  std::optional<PetAccessory> heading;
  std::set<std::string> taken;
  std::vector<std::string> pictures;  // needed by the line that is being read

  void Claim(const std::string& name, int price = 0) {
    const bool isNew = taken.insert(name).second;
    if (!isNew) throw std::runtime_error(name + " appears twice");
    if (price < 0 || price > 999) throw std::runtime_error("a price must be from 0 to 999");
  }

  void ReadPet(const std::string& text) {
    Pet pet;
    ReadWords(text, "pet NAME", pet.name);
    Claim(pet.name);

    const std::string key = "pets/" + pet.name;
    pet.isPanda = pet.name == "Panda";
    pet.isRobot = pet.name.starts_with("RobotHead");
    for (int face = 1; face <= 4; ++face) pet.emotionsLayerOne.push_back(key + std::to_string(face));
    pet.artwork = pet.emotionsLayerOne[0];
    pet.portrait = key + "Portrait";
    pictures = pet.emotionsLayerOne;
    pictures.push_back(pet.portrait);
    if (pet.isRobot) {
      pet.layer2Artwork = key + "Colour";
      pet.emotionsLayerTwo.assign(4, pet.layer2Artwork);
      pictures.push_back(pet.layer2Artwork);
    }
    all.pets.push_back(pet);
  }

  // Limbs are numbered across all sets: odd numbers are on the right, even ones on the left.
  void ReadRobotSet(const std::string& text) {
    int set = 0, price = 0;
    char colon = 0;
    ReadWords(text, "robot set NUMBER: PRICE", set, colon, price);
    AddRobotPart("BodyPart", "bodyParts", set, "Body", price);
    for (auto [limb, key] : {std::pair{"Arm", "arms"}, {"Hand", "hands"}, {"Leg", "legs"}, {"Foot", "feet"}}) {
      AddRobotPart(limb, key, 2 * set - 1, std::string("Right") + limb, price);
      AddRobotPart(limb, key, 2 * set, std::string("Left") + limb, price);
    }
  }

  void AddRobotPart(const std::string& name, const std::string& key, int number, const std::string& type, int price) {
    PetAccessory part;
    part.name = name + std::to_string(number);
    part.jsonPropertyName = key + std::to_string(number);
    Claim(part.jsonPropertyName, price);
    part.type = type;
    part.position = type;
    part.pet = "Robot";
    part.isRobotPart = true;
    part.price = price;
    part.artwork = part.WholePictureKey() + "Line";
    part.layer2Artwork = part.WholePictureKey() + "Colour";
    pictures.insert(pictures.end(), {part.WholePictureKey(), part.artwork, part.layer2Artwork});
    all.robotParts.push_back(part);
  }

  void ReadPaint(const std::string& text) {
    PaintRecord paint;
    std::string colour;
    ReadWords(text, "paint INDEX NAME #RRGGBB PRICE", paint.index, colour, paint.color, paint.price);
    const bool isColour = paint.color.size() == 7 && paint.color[0] == '#' &&
                          paint.color.find_first_not_of("0123456789ABCDEF", 1) == std::string::npos;
    if (!isColour) throw std::runtime_error("a colour must be written like #FF7A00");
    Claim(fmt::format("paint {}", paint.index), paint.price);

    paint.name = colour + "Paint";
    paint.colorJsonPropertyName = SmallFirst(colour);
    paint.jsonPropertyName = SmallFirst(paint.name);
    pictures.push_back("pets/" + paint.jsonPropertyName);
    all.paints.push_back(paint);
  }

  void ReadThing(const std::string& text) {
    if (!heading) throw std::runtime_error("a \"things:\" line must come first");
    PetAccessory thing = *heading;
    const size_t comma = text.find(',');
    ReadWords(text.substr(0, comma), "NAME PRICE", thing.name, thing.price);
    thing.jsonPropertyName = SmallFirst(thing.name);
    if (comma != text.npos) ReadOptions(text.substr(comma + 1), thing);
    if (thing.position.empty() && !thing.hasPositionInScene) throw std::runtime_error("a thing needs a position");
    if (thing.position.empty()) thing.position = thing.name;
    thing.artwork = thing.WholePictureKey();
    pictures.push_back(thing.artwork);

    const bool isForPanda = thing.pet == "Panda";
    if (isForPanda) {
      Claim("the panda's " + thing.jsonPropertyName, thing.price);
      all.pandaAccessories.push_back(thing);
    } else {
      Claim(thing.jsonPropertyName, thing.price);
      all.accessories.push_back(thing);
    }
  }
};

}  // namespace
}  // namespace PetLines

PetCatalogue ReadPets(const SourceLines& lines,
                      const std::function<void(const std::string&, const std::string&)>& usePicture) {
  PetLines::Reader reader;
  ReadLines(lines, [&](const SourceLine& line) {
    for (const std::string& key : reader.Read(line.text)) usePicture(key, line.Place());
  });
  return reader.all;
}

static void PackPets(PackagePart& part) {
  const PetCatalogue all =
      ReadPets(LinesOf({"content/rewards/pets.txt"}), [&](auto& key, auto& place) { part.UsePicture(key, place); });
  part.Add("text", "Pets", ".json", ToJson(all.pets).Write());
  part.Add("text", "PetAccessories", ".json", ToJson(all.accessories).Write());
  part.Add("text", "RobotParts", ".json", ToJson(all.robotParts).Write());
  part.Add("text", "PandaAccessories", ".json", ToJson(all.pandaAccessories).Write());
  part.Add("text", "SprayPaints", ".json", ToJson(all.paints).Write());
}
CONTENT_KIND(PackPets, "pets", "content/rewards/pets.txt", "src/rewards/pets/Pet.h")
