/*
 * Reads a text file of drawn floor plans and turns each club into a list of furniture, kept by the
 * number after "club ". PlanReader goes through the file once: a club line opens an entry, the
 * lines below it name pieces by letters, and from the first line that starts with + on, rows are
 * gathered as the plan. The plan becomes items when the next club line or the end of the file
 * shows that it is complete. So letters must be named above the plan that uses them, and an error
 * in a plan carries the number of the line read last.
 */
#include "sandbox/Clubs.h"

#include <algorithm>
#include <fstream>
#include <set>
#include <sstream>

#include "club/FurnitureRow.h"
#include "sandbox/TableFile.h"

namespace velora::sandbox {

namespace {

// Good for one read(), which moves the clubs out. Its pieces point into the tables, so these must
// outlive it.
class PlanReader {
 public:
  PlanReader(const std::filesystem::path& file, const cspkg::CSResourceRsp& tables)
      : file_(file), tables_(tables) {}

  std::map<std::uint32_t, cspkg::CSClubDecorationList> read() {
    std::ifstream stream(file_);
    if (!stream) throw TableError(file_.string() + " cannot be read");
    for (std::string line; std::getline(stream, line);) {
      ++line_;
      // Within a plan too such lines are passed over and add no row, so a row can't start with #.
      if (line.empty() || line[0] == '#') continue;
      if (line.starts_with("club ")) {
        place();
        begin(line);
      } else if (line[0] == '+' || !plan_.empty()) {
        plan_.push_back(line);
      } else {
        readPieces(line);
      }
    }
    place();
    return std::move(clubs_);
  }

 private:
  struct Piece {
    const FurnitureRow::Row* row;
    int direction;
  };

  [[noreturn]] void fail(const std::string& what) const {
    throw TableError(file_.filename().string() + ":" + std::to_string(line_) + ": " + what);
  }

  void begin(const std::string& line) {
    // A number that comes twice goes on with the same list. The pointer stays valid while clubs
    // are added, because std::map doesn't move its elements.
    club_ = &clubs_[static_cast<std::uint32_t>(std::stoul(line.substr(5)))];
    pieces_.clear();
    plan_.clear();
  }

  /// Words such as b=22001:1, a letter with what it stands for and its direction; without a letter, what
  /// covers the whole room.
  void readPieces(const std::string& line) {
    std::istringstream words(line);
    for (std::string word; words >> word;) {
      const bool isLetter = word.size() > 2 && word[1] == '=';
      std::istringstream number(isLetter ? word.substr(2) : word);
      std::uint32_t id = 0;
      int direction = 0;
      char colon = 0;
      // In b=22001:1 the number starts after the =, which gives id 22001 and direction 1. Without
      // a colon the reading ends early and the direction stays 0.
      number >> id >> colon >> direction;
      const auto row = std::ranges::find(tables_.decoration, id, &FurnitureRow::Row::ID);
      // Pieces above the first club line fail here as well, having no list to go to.
      if (!club_ || row == tables_.decoration.end()) fail("there is no piece " + word);
      if (isLetter) {
        pieces_[word[0]] = {&*row, direction};
      } else {
        club_->items.push_back({.id = id});
      }
    }
  }

  /// Puts in what the plan shows.
  void place() {
    if (plan_.empty()) return;
    // The first line and the first column are the walls.
    const auto height = static_cast<int>(plan_.size()), width = static_cast<int>(plan_[0].size());
    std::set<std::pair<int, int>> done;
    for (int y = 0; y < height; ++y) {
      if (static_cast<int>(plan_[y].size()) != width) fail("the plan above is no rectangle");
      for (int x = 0; x < width; ++x) {
        const char letter = plan_[y][x];
        // Rows go from the back and tiles from the left, so the first letter of a piece that is
        // not yet done is its back corner.
        if (letter == '.' || letter == '+' || done.contains({x, y})) continue;
        const auto piece = pieces_.find(letter);
        if (piece == pieces_.end()) fail(std::string("nothing is called ") + letter);
        const RoomTile front = cover(piece->second, letter, {x, y}, done);
        // Positions count from the first tile inside the walls: a piece of 2 by 2 in columns 3 and
        // 4 of rows 1 and 2 has its front corner at (4, 2) and is stored at (3, 1). On a wall 0 -
        // 1 would wrap around when made unsigned, hence the max.
        club_->items.push_back({.id = piece->second.row->ID,
                                .xpos = static_cast<std::uint32_t>(std::max(front.x - 1, 0)),
                                .ypos = static_cast<std::uint32_t>(std::max(front.y - 1, 0)),
                                .direction = static_cast<std::uint32_t>(directionAt(piece->second, front))});
      }
    }
    club_->count = static_cast<std::uint32_t>(club_->items.size());
    plan_.clear();
  }

  /// What hangs on the right wall looks along y.
  static int directionAt(const Piece& piece, RoomTile inPlan) {
    // Row 0 is asked first, so the corner (0, 0) counts as right wall. On both walls the direction
    // given with the letter is ignored.
    return inPlan.y == 0 ? 1 : inPlan.x == 0 ? 0 : piece.direction;
  }

  /// Takes the letters of one piece, whose back corner is given. Answers its front corner.
  RoomTile cover(const Piece& piece, char letter, RoomTile back, std::set<std::pair<int, int>>& done) const {
    const TileSize size = FurnitureRow::sizeOf(*piece.row, directionAt(piece, back));
    for (int y = back.y; y < back.y + size.height; ++y) {
      for (int x = back.x; x < back.x + size.width; ++x) {
        // Equal neighbours are told apart by size alone: for a piece two tiles wide, bbbb is two
        // of them, while bbb fails at the second, whose other half is missing.
        const bool isLetter = y < static_cast<int>(plan_.size()) && plan_[y][x] == letter;
        if (!isLetter || !done.emplace(x, y).second)
          fail(piece.row->Name + " has another size in the plan above");
      }
    }
    return {back.x + size.width - 1, back.y + size.height - 1};
  }

  const std::filesystem::path file_;
  const cspkg::CSResourceRsp& tables_;
  int line_ = 0;
  std::map<std::uint32_t, cspkg::CSClubDecorationList> clubs_;
  cspkg::CSClubDecorationList* club_ = nullptr;  // the one that is being read
  std::map<char, Piece> pieces_;                 // by their letters
  std::vector<std::string> plan_;
};

}  // namespace

std::map<std::uint32_t, cspkg::CSClubDecorationList> readClubs(const std::filesystem::path& file,
                                                               const cspkg::CSResourceRsp& tables) {
  return PlanReader(file, tables).read();
}

}  // namespace velora::sandbox
