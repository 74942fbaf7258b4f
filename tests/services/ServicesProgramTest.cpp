// Tests the real program, started in the same way as by `run`.
#include <gmock/gmock.h>
#include <unistd.h>

#include <cstdio>

#include "engine/storage/Files.h"
#include "services/Store.h"
#include "support/TemporaryFolder.h"

using testing::HasSubstr;
using testing::Not;

class ServicesProgram : public testing::Test {
 protected:
  // Returns what the script prints. It also waits for the services to end, because they write to the same pipe.
  std::string Shell(const std::string& script) {
    const std::string before = R"(. tools/setup.sh
      post() {
        exec 7<>"/dev/tcp/127.0.0.1/${LOCAL_SERVICES##*:}"
        printf 'POST /api/%s HTTP/1.1\r\nHost: %s\r\n' "$1" "${3:-${LOCAL_SERVICES#*//}}" >&7
        printf 'Content-Type: application/json\r\nContent-Length: %s\r\n\r\n%s' "${#2}" "$2" >&7
        cat <&7
      }
      )";
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "services";
    EXPECT_TRUE(Files::Write(home.path / "script", "program='" + program.string() + "'\n" + before + script));
    const std::string command = "XDG_DATA_HOME=" + home.path.string() + " bash " + home.path.string() + "/script 2>&1";
    FILE* pipe = popen(command.c_str(), "r");
    std::string output;
    for (int character = std::fgetc(pipe); character != EOF; character = std::fgetc(pipe)) output += char(character);
    pclose(pipe);
    return output;
  }

  TemporaryFolder home;
  std::filesystem::path database = Services::StoreFile(home.path / "kelvra-services");
};

TEST_F(ServicesProgram, IsSharedByAppsWithTheSameData) {
  const std::string said = Shell(R"(use_services "$program" 0
    port=${LOCAL_SERVICES##*:}
    # A second app doesn't inherit the first one's lock, which is open as number 9.
    (exec 9>&-; use_services "$program" "$port" && echo "joined")
    (XDG_DATA_HOME+=/other; use_services "$program" "$port" || echo "stayed out"))");
  EXPECT_THAT(said,
              testing::AllOf(HasSubstr("joined"), HasSubstr("Something else is using port"), HasSubstr("stayed out")));
}

TEST_F(ServicesProgram, ProtectsWhatItStores) {
  const std::string said = Shell(R"(use_services "$program" 0
    post registerparent '{"first_name":"Jo","last_name":"","email":"jo@example.org","password":"Otters-42"}'
    post checkusername '{"username":"jo"}' evil.example  # is refused, because of the wrong host)");
  EXPECT_THAT(said, testing::AllOf(HasSubstr(R"("error":false)"), HasSubstr("403 Forbidden")));
  EXPECT_THAT(*Files::Read(database), Not(HasSubstr("Otters"))) << "the password must not be readable";
  using std::filesystem::perms;
  EXPECT_EQ(std::filesystem::status(database).permissions(), perms::owner_read | perms::owner_write);
}

TEST_F(ServicesProgram, SetsAPinThatIsTypedInATerminal) {
  EXPECT_THAT(Shell(R"(use_services "$program" 0
    post registerparent '{"first_name":"Jo","last_name":"","email":"jo@example.org","password":"Otters-42"}'
    echo 2468 | "$program" pin $XDG_DATA_HOME/kelvra-services jo@example.org)"),
              HasSubstr("PIN is set"));
}

// Shell() only returns once the services have ended, which they do with the last app that uses them.
TEST_F(ServicesProgram, EndsWithTheLastAppAndKeepsAccounts) {
  Shell(R"(use_services "$program" 0
    post registerparent '{"first_name":"Jo","last_name":"","email":"jo@example.org","password":"Otters-42"}')");
  EXPECT_THAT(Shell(R"(use_services "$program" 0
    post authenticateparent '{"email":"jo@example.org","password":"Otters-42","user_id":null,"api_token":null}')"),
              HasSubstr(R"("authenticated":true)"));
}

// These requests never end: some send nothing more, and some send a letter from time to time. They mustn't occupy all
// workers.
TEST_F(ServicesProgram, EndlessRequestsDontBlockOthers) {
  EXPECT_THAT(Shell(R"(use_services "$program" 0
    for i in {1..100}; do
      exec {door}<>"/dev/tcp/127.0.0.1/${LOCAL_SERVICES##*:}"
      printf 'POST' >&$door
      doors+=($door)
    done
    (for i in {1..60}; do
      sleep 0.5
      for door in ${doors[@]}; do printf x >&$door || exit; done
    done 2>/dev/null) & slow=$!

    SECONDS=0  # the shell counts them from here
    post checkusername '{"username":"jo"}'
    [ $SECONDS -lt 12 ] && echo " in time"
    kill $slow)"),
              testing::AllOf(HasSubstr(R"("available":true)"), HasSubstr("in time")));
}

// Another user of this machine listens on the port to collect passwords, and answers like the services.
TEST_F(ServicesProgram, ServicesOfAnotherUserAreNotUsed) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can start a program as another user";
  const std::string said = Shell(R"(
    exec 6< <(exec setpriv --reuid 65534 --clear-groups perl -MIO::Socket -e '$| = 1;
      $door = IO::Socket::INET->new(LocalAddr => "127.0.0.1", Listen => 5); print $door->sockport, "\n";
      $answer = "{\"service\":\"kelvra-services\",\"folder\":\"$ARGV[0]\"}";
      while ($caller = $door->accept) {
        while (<$caller>) { last if /^\r/ }
        print $caller "HTTP/1.1 200 OK\r\nContent-Length: ", length $answer, "\r\n\r\n$answer"; close $caller;
      }' $(services_folder) 2>/dev/null)
    stranger=$!; read -r port <&6
    use_services "$program" "$port" && echo "joined" || echo "stayed out"
    kill $stranger)");
  EXPECT_THAT(said, testing::AllOf(HasSubstr("Something else is using port"), HasSubstr("stayed out")));
}

// A network share only grants a shared lock on files open for reading, and an exclusive lock on files open for writing.
TEST_F(ServicesProgram, LocksItsFileSoThatNetworkSharesAllowIt) {
  EXPECT_EQ(Shell(R"(use_services "$program" 0
    sleep 0.2  # then the services wait for the lock
    holders=$(find /proc/[0-9]*/fd -lname "$XDG_DATA_HOME/kelvra-services/in-use" 2>/dev/null)
    sed -n 's/^flags:.*\(.\)$/\1/p' ${holders//\/fd\//\/fdinfo\/} 2>/dev/null | sort -u)"),
            "2\n");  // 2 means open for reading and writing
}

TEST_F(ServicesProgram, DoesntChangeADamagedDatabase) {
  const std::string rubbish(5000, 'x');
  ASSERT_TRUE(Files::Write(database, rubbish));
  const std::string said = Shell(R"(use_services "$program" 0 || echo offline)");
  EXPECT_THAT(said, testing::AllOf(HasSubstr("left as it is"), HasSubstr("offline")));
  EXPECT_EQ(*Files::Read(database), rubbish);
}

TEST_F(ServicesProgram, RunOnlyMarksQuestionsAsOutdatedIfTheyHaveChanged) {
  EXPECT_EQ(Shell(R"(set -euo pipefail
    cd "$XDG_DATA_HOME"; mkdir -p build/content/databases kelvramaths
    packaged=build/content/databases/questionsMaths.db mark=kelvramaths/questionsMaths.db.outdated
    start() {
      mark_old_questions build/content
      rm $mark 2>/dev/null && echo -n "old " || echo -n "same "
    }
    echo one >$packaged; start; start
    echo two >$packaged; start)"),
            "old same old ");
}

TEST_F(ServicesProgram, DemoPrintsTheAddressOfTheParentsPages) {
  EXPECT_THAT(Shell(R"(use_services() { LOCAL_SERVICES=http://127.0.0.1:$2; }
    DEMO_PORT=8091 connect demo)"),
              HasSubstr("http://127.0.0.1:8091"));
}

// Without addresses and keys, no app would ever open again.
TEST_F(ServicesProgram, RunReplacesAnEmptyDeploymentFileButKeepsExistingKeys) {
  EXPECT_EQ(Shell(R"(set -euo pipefail
    export XDG_CONFIG_HOME=$XDG_DATA_HOME; mkdir "$XDG_CONFIG_HOME/kelvra"
    file=$XDG_CONFIG_HOME/kelvra/deployment.json
    touch "$file"; make_deployment; grep -c encryptionKey "$file"
    cp "$file" "$file.before"; make_deployment; cmp "$file" "$file.before")"),
            "1\n");
}

TEST_F(ServicesProgram, AppsOpenedAtTheSameTimeShareOneKeyPair) {
  EXPECT_EQ(Shell(R"(export XDG_CONFIG_HOME=$XDG_DATA_HOME
    for app in {1..8}; do (set -e; make_deployment; cat "$XDG_CONFIG_HOME/kelvra/deployment.json") & done |
      grep encryptionKey | uniq -c | sed 's/ *\([0-9]*\).*/\1/'
    ls "$XDG_CONFIG_HOME/kelvra")"),
            "8\ndeployment.json\n");
}
