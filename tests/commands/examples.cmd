% run: /NAME=first /STATUS=NEW /COMMAND-FILE=/examples/first-model.cmd
DEFINE SERVICE-LIFE ?
..
